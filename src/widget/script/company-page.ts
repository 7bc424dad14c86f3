import { _showToast } from './tk';
import { _getApi } from './url';
import { openWeb } from './win';

/** Opens the web page that the company keeps under this name, such as terms or an introduction. */
export async function openCompanyPage(name: string) {
  const reply = await _getApi('', 'App/getWeb', { name }, 'YES', { offline: 'NO' });
  if (reply?.status === 200 && reply.info) openWeb(reply.info.title, `${reply.info.url}${reply.info.url.includes('?') ? '&' : '?'}time=${Date.now()}`);
  else if (reply) _showToast(reply.msg, 'middle');
}
