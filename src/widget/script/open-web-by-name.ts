import { _showToast } from './tk';
import { _getApi } from './url';
import { openUncachedWeb } from './win';

/** Opens a web page whose URL the server knows by this name, such as terms or rules. */
export async function openWebByName(name: string) {
  const reply = await _getApi('App/getWeb', { name }, { withoutReply: 'alert' });
  if (reply?.status === 200 && reply.info) openUncachedWeb(reply.info.title, reply.info.url);
  else if (reply) _showToast(reply.msg, 'middle');
}
