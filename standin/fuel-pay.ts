/** The fuel company's web page where users pay at the pump. */
import Big from 'big.js';
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import { fuelOrders, getStationPlace, getStationPrices, getStationName, findTelByAuthCode } from './fuel';
import { createFormPage } from './html-pages';
import { getTimeText } from './times';

const cashierUrls: Record<string, string> = { 微信支付: '/wxpay/cashier', 支付宝: '/alipay/gateway' };
const PAID = '支付成功';
const createRadioGroup = (name: string, legend: string, options: string[]) =>
  html`<fieldset>
    <legend>${legend}</legend>
    ${options.map((option, i) => html`<label><input type="radio" name="${name}" value="${option}" ${i ? '' : 'checked'} /> ${option}</label>`)}
  </fieldset>`;

/** The user and the pump from the URL. */
function readVisit(c: Context) {
  const { authCode, gasId = '', gunNo = '' } = c.req.query();
  const row = getStationPrices(gasId).find(({ gunNos }) => gunNos?.some(gun => String(gun.gunNo) === gunNo));
  const tel = findTelByAuthCode(authCode);
  return tel && row ? { tel, row, gasId, gunNo } : undefined;
}

/** The fuel platform's payment page, where the user also chooses whether the payment succeeds. */
export const fuelPayServer = new Hono()
  .get('*', c => {
    const found = readVisit(c);
    if (!found)
      return c.html(
        createFormPage(
          '加油支付',
          html`<h1>暂时不能支付</h1>
            <p>没有识别到您的身份或油枪，请返回重新选择。</p>`,
        ),
      );
    const { row, gasId, gunNo } = found;
    return c.html(
      createFormPage(
        '加油支付',
        html`<h1>${getStationName(gasId)}</h1>
          <p>${gunNo}号枪 · ${row.oilName} · ¥${row.priceYfq}/升</p>
          <form method="post">
            <fieldset>
              <legend>加油金额（元）</legend>
              <input type="number" name="amount" min="1" max="5000" step="0.01" value="200" required />
            </fieldset>
            ${createRadioGroup('way', '支付方式', Object.keys(cashierUrls))}${createRadioGroup('ending', '付款结果（演示）', [PAID, '取消支付'])}<button>
              去支付
            </button>
          </form>`,
      ),
    );
  })
  .post('*', async c => {
    const found = readVisit(c);
    const { amount = '', way = '', ending: result } = await c.req.parseBody<Record<string, string>>();
    const cashier = cashierUrls[way];
    if (!found || !cashier || !(Number(amount) > 0)) return c.redirect(c.req.url, 303);
    const { tel, row, gasId, gunNo } = found;
    const litres = new Big(amount).div(row.priceOfficial);
    const pay = litres.times(row.priceYfq).round(2);
    const isPaid = result === PAID;
    fuelOrders.unshift({
      tel,
      orderId: `YF${Date.now()}`,
      orderTime: getTimeText(),
      payTime: isPaid ? getTimeText() : '',
      gasName: getStationName(gasId),
      ...getStationPlace(gasId),
      oilNo: row.oilName,
      gunNo,
      litre: litres.toFixed(2),
      amountPay: pay.toFixed(2),
      amountDiscounts: new Big(amount).minus(pay).toFixed(2),
      couponId: '',
      payType: isPaid ? way : '',
      orderStatusName: isPaid ? '已支付' : '未支付',
    });
    return c.redirect(cashier, 303);
  });
