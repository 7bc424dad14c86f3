import { _showToast } from './tk';
import { _getApi } from './url';
import { openFreshWeb } from './win';

/** Opens the web page that the company keeps under this name, such as terms or an introduction. */
export async function openCompanyPage(name: string) {
  const reply = await _getApi('', 'App/getWeb', { name }, 'YES', { offline: 'NO' });
  if (reply?.status === 200 && reply.info) openFreshWeb(reply.info.title, reply.info.url);
  else if (reply) _showToast(reply.msg, 'middle');
}
