import Big from 'big.js';
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import { fuelOrders, getStationPrices, getStationName, findTelByAuthCode } from './fuel';
import { getTimeText } from './money';
import { users } from './world';

type Content = ReturnType<typeof html>;
export const createHtmlPage = (title: string, content: Content | Content[]) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title}</title>
      <style>
        body {
          margin: 0;
          padding: 20px;
          background: #f4f6fa;
          font:
            15px/1.6 system-ui,
            sans-serif;
          color: #1d2433;
        }
        h1 {
          margin: 0 0 4px;
          font-size: 18px;
        }
        p {
          color: #8a93a5;
        }
        fieldset {
          margin: 0 0 12px;
          padding: 12px;
          border: 0;
          border-radius: 12px;
          background: #fff;
        }
        legend {
          float: left;
          width: 100%;
          margin-bottom: 6px;
          color: #8a93a5;
          font-size: 13px;
        }
        label {
          display: block;
          clear: both;
          padding: 6px 0;
        }
        input[type='number'] {
          width: 100%;
          box-sizing: border-box;
          border: 0;
          outline: 0;
          font: 600 28px system-ui;
        }
        button {
          width: 100%;
          height: 46px;
          border: 0;
          border-radius: 23px;
          background: #ff8a34;
          color: #fff;
          font: inherit;
        }
      </style>
      ${content}
    </html>`;

const cashierUrls: Record<string, string> = { 微信支付: '/wxpay/cashier', 支付宝: '/alipay/gateway' };
const PAID = '支付成功';
const createRadioGroup = (name: string, legend: string, options: string[]) =>
  html`<fieldset>
    <legend>${legend}</legend>
    ${options.map((option, i) => html`<label><input type="radio" name="${name}" value="${option}" ${i ? '' : 'checked'} /> ${option}</label>`)}
  </fieldset>`;

/** The user and the pump from the URL. The older page gets a phone number instead of a code. */
function readVisit(c: Context) {
  const { authCode, platformCode, gasId = '', gunNo = '' } = c.req.query();
  const row = getStationPrices(gasId).find(({ gunNos }) => gunNos?.some(gun => String(gun.gunNo) === gunNo));
  const tel = findTelByAuthCode(authCode) ?? users.find(user => user.tel === platformCode)?.tel;
  return tel && row ? { tel, row, gasId, gunNo } : undefined;
}

/** The fuel platform's payment page, where the user also chooses whether the payment succeeds. */
export const fuelPayServer = new Hono()
  .get('*', c => {
    const found = readVisit(c);
    if (!found)
      return c.html(
        createHtmlPage(
          '加油支付',
          html`<h1>暂时不能支付</h1>
            <p>没有识别到您的身份或油枪，请返回重新选择。</p>`,
        ),
      );
    const { row, gasId, gunNo } = found;
    return c.html(
      createHtmlPage(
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
      province: '四川省',
      city: '成都市',
      county: '武侯区',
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
