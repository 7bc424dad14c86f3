import { html } from 'hono/html';
import { findGoods, getPictureUrl } from './catalogue';

/** The web page behind a shared link to goods; `undefined` for other paths. */
export function findGoodsPage(path: string, guid = '') {
  const goods = path.endsWith('/newGoods.php') ? findGoods(guid) : undefined;
  return (
    goods &&
    html`<img src="${getPictureUrl(goods)}" alt="" style="width: 100%" />
      <h1>${goods.name}</h1>
      <p>${goods.slogan}</p>
      <p><strong>¥${goods.price.toFixed(2)}</strong></p>
      <p>打开Mirelo养车，在商城里购买。</p>`
  );
}
