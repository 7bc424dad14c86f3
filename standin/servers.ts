/*
 * Assembles the three Hono apps that answer for the user service, the car wash and the dashcam
 * cloud. Feature modules bring objects of handlers, which are spread into one table per service,
 * and `createStandinServer` turns a table into an app with its path prefix, token header and reply
 * format. If two modules define the same key, the one spread last wins without an error, so a key
 * should belong to one module. The spreads run once, when this module loads, so a handler added to
 * a module's object after that isn't served.
 */
import { Hono } from 'hono';
import type { DashcamCloud, UserService } from '@/widget/script/url';
import { accountHandlers } from './account';
import { agencyHandlers } from './agency';
import { bargainHandlers } from './bargain';
import { bonusPoolHandlers } from './bonus-pool';
import { bookingHandlers } from './bookings';
import { chargingHandlers } from './charging';
import { checkInHandlers } from './check-in';
import { cityShareHandlers } from './city-shares';
import { claimHandlers } from './claims';
import { collectionHandlers } from './collections';
import { couponHandlers } from './coupons';
import { customerHandlers } from './customers';
import { bindingHandlers } from './dashcams/binding';
import { dashcamCloudHandlers } from './dashcams/cloud';
import { liveStreamServer, streamHandlers } from './dashcams/cloud-video';
import { contactHandlers } from './dashcams/contacts';
import { etcHandlers, tollHandlers } from './dashcams/etc';
import { feeHandlers } from './dashcams/fee';
import { simHandlers } from './dashcams/sim';
import { trackHandlers } from './dashcams/tracks';
import { dashcamUserHandlers } from './dashcams/user-service';
import { freeWashHandlers } from './free-wash';
import { fuelHandlers } from './fuel';
import { fuelCardHandlers } from './fuel-cards';
import { type Handlers, Refused, createStandinServer } from './handlers';
import { homeHandlers } from './home';
import { incomeHandlers } from './income';
import { inspectionHandlers } from './inspection';
import { insuranceHandlers } from './insurance';
import { invitationHandlers } from './invitation-rewards';
import { kelvardDeviceHandlers } from './kelvard';
import { invitationPictureHandlers, labHandlers } from './lab';
import { lookupHandlers } from './lookups';
import { mallHandlers } from './mall';
import { membershipHandlers } from './membership';
import { newsHandlers } from './news';
import { operatorHandlers } from './operators';
import { paintHandlers } from './paint';
import { agentApplicationHandlers } from './partner-applications';
import { campaignHandlers } from './partner-campaign';
import { partnerHandlers } from './partners';
import { paymentHandlers } from './payment';
import { planHandlers } from './plan';
import { planPhotoHandlers } from './plan-photos';
import { signingPages } from './plan-signing';
import { pointHandlers } from './points';
import { profileHandlers } from './profile';
import { publicityHandlers } from './publicity';
import { rechargeHandlers } from './recharge';
import { rescueHandlers } from './rescue';
import { serviceOrderHandlers } from './service-orders';
import { servicesHomeHandlers } from './services-home';
import { shareMaterialHandlers } from './share-materials';
import { sharedHandlers } from './shared';
import { shopApplicationHandlers } from './shop-applications';
import { signatureHandlers } from './signatures';
import { taskHandlers } from './tasks';
import { teamHandlers } from './team';
import { valuationHandlers } from './valuation';
import { vehicleHandlers } from './vehicles';
import { violationHandlers } from './violations';
import { voucherHandlers } from './vouchers';
import { walletHandlers } from './wallet';
import { warriorHandlers } from './warriors';
import { washHandlers } from './wash';

/** One line each, to avoid merge conflicts. */
const userHandlers: Handlers<UserService> = {
  ...accountHandlers,
  ...agencyHandlers,
  ...bonusPoolHandlers,
  ...incomeHandlers,
  ...pointHandlers,
  ...agentApplicationHandlers,
  ...cityShareHandlers,
  ...operatorHandlers,
  ...campaignHandlers,
  ...partnerHandlers,
  ...warriorHandlers,
  ...dashcamUserHandlers,
  ...feeHandlers,
  ...etcHandlers,
  ...bargainHandlers,
  ...checkInHandlers,
  ...chargingHandlers,
  ...bookingHandlers,
  ...freeWashHandlers,
  ...paintHandlers,
  ...claimHandlers,
  ...customerHandlers,
  ...shopApplicationHandlers,
  ...collectionHandlers,
  ...couponHandlers,
  ...fuelHandlers,
  ...fuelCardHandlers,
  ...servicesHomeHandlers,
  ...inspectionHandlers,
  ...insuranceHandlers,
  ...invitationHandlers,
  ...kelvardDeviceHandlers,
  ...labHandlers,
  ...lookupHandlers,
  ...mallHandlers,
  ...membershipHandlers,
  ...profileHandlers,
  ...newsHandlers,
  ...paymentHandlers,
  ...planHandlers,
  ...planPhotoHandlers,
  ...publicityHandlers,
  ...rechargeHandlers,
  ...rescueHandlers,
  ...serviceOrderHandlers,
  ...sharedHandlers,
  ...shareMaterialHandlers,
  ...homeHandlers,
  ...signatureHandlers,
  ...taskHandlers,
  ...teamHandlers,
  ...valuationHandlers,
  ...vehicleHandlers,
  ...violationHandlers,
  ...voucherHandlers,
  ...walletHandlers,
};
/**
 * Dashcam requests are split between two tables. The ones for `DashcamCloud` are merged here,
 * while `dashcamUserHandlers`, `feeHandlers` and `etcHandlers` belong in `userHandlers`, though
 * they come from the same folder. `dashcams/etc` exports an object for each side, and
 * `tollHandlers` is the cloud's. The type is checked on the merged table, so a module needs to
 * cover only its own part of the service.
 */
const cloudHandlers: Handlers<DashcamCloud> = {
  ...dashcamCloudHandlers,
  ...bindingHandlers,
  ...contactHandlers,
  ...trackHandlers,
  ...simHandlers,
  ...streamHandlers,
  ...tollHandlers,
};

/** Successful replies need no `status`: the app adds 200. */
const toJsonResponse = (result: object | null) => Response.json(result ?? {});

/** The user service, with Alipay's agreement as a page. */
export const userServer = new Hono()
  .route('/razo51/Repair/sign_ali', signingPages)
  .route(
    '/',
    createStandinServer('/user/razo51/', userHandlers, { tokenHeader: 'user-token', toResponse: toJsonResponse }),
  );
/**
 * Joins the wash handlers with `invitationPictureHandlers` from the lab module, whose
 * `labHandlers` go to the user service instead. The token header and the reply format are the same
 * as for `userServer`: the result itself is the JSON body, and a null result becomes `{}`. No
 * other routes have to be mounted beside it, so the app is exported without a surrounding `Hono`.
 */
export const carWashServer = createStandinServer(
  '/carwash/wash/',
  { ...washHandlers, ...invitationPictureHandlers },
  { tokenHeader: 'user-token', toResponse: toJsonResponse },
);

/** The dashcam cloud, whose replies are in `data`. A missing login gives HTTP status 401. */
export const dashcamCloudServer = new Hono().route('/live', liveStreamServer).route(
  '/',
  createStandinServer('/cloud/', cloudHandlers, {
    tokenHeader: 'http-user-token',
    byMethod: true,
    // A refusal puts its own status into `code`, but the HTTP status stays 200 unless it is 401. A
    // refusal with status 400 thus arrives as HTTP 200 with `code` 400, and a client has to look
    // at `code` to notice it. Without the test for `Refused`, a refusal would be wrapped in `data`
    // and look like a success with `code` 200. A null result is sent as `data: null`, not as `{}`.
    toResponse: result =>
      result instanceof Refused
        ? Response.json({ code: result.status, msg: result.msg }, { status: result.status === 401 ? 401 : 200 })
        : Response.json({ code: 200, msg: 'ok', data: result }),
  }),
);
