/** Alipay's page where users allow automatic top-ups of the mutual-aid plan. */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { createHtmlPage } from './html-pages';
import { findPlanVehicle } from './plan';
import { getPlate } from './vehicles';

const STYLE = html`<style>
  body {
    margin: 0;
    padding: 32px 24px;
    font:
      15px/1.75 system-ui,
      sans-serif;
    color: #3d4659;
    text-align: center;
  }
  h1 {
    font-size: 19px;
    color: #1d2433;
  }
  button {
    width: 100%;
    height: 46px;
    border: 0;
    border-radius: 23px;
    background: #1677ff;
    color: #fff;
    font-size: 16px;
  }
</style>`;
const createSigningPage = (content: ReturnType<typeof html>) =>
  createHtmlPage('自动续费协议', html`${STYLE}${content}`);

/** Stand-in for Alipay's page that allows automatic top-ups. */
export const signingPages = new Hono()
  .get('/car_guid/:guid', c => {
    const car = findPlanVehicle(c.req.param('guid'));
    if (!car)
      return c.html(
        createSigningPage(
          html`<h1>自动续费协议</h1>
            <p>该车辆还没有加入Sorbel。</p>`,
        ),
      );
    if (car.isSigned)
      return c.html(
        createSigningPage(
          html`<h1>已开通</h1>
            <p>${getPlate(car.car_guid)} 的自动续费服务已开通。</p>`,
        ),
      );
    return c.html(
      createSigningPage(
        html`<h1>自动续费协议</h1>
          <p>${getPlate(car.car_guid)} 的Sorbel账户余额不足时，由支付宝自动充值19.9元。您可以随时解约。</p>
          <form method="post"><button>同意协议并开通</button></form>`,
      ),
    );
  })
  .post('/car_guid/:guid', c => {
    const car = findPlanVehicle(c.req.param('guid'));
    if (car) car.isSigned = true;
    return c.redirect(c.req.url.split('?')[0]!, 303);
  });
