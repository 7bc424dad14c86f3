/*
 * Puts the answers of the feature modules together and exposes them as three Hono apps: `user`,
 * `carwash` and `cloud`. Each service gets one lookup object, built by spreading, and
 * `serveAnswers` serves it under a path prefix with the given token header. The `wrap` option
 * decides how an answer becomes a `Response`, which is where the cloud differs from the other two.
 * Alipay's agreement and the live streams are apps of their own, mounted before `/` because Hono
 * tries matching routes in the order in which they were added.
 */
import { Hono } from 'hono';
import type { DashcamCloud, UserService } from '@/widget/script/url';
import { type Answers, Refused, serveAnswers } from './answers';
import { account } from './account';
import { bargainAnswers } from './bargain';
import { checkInAnswers } from './check-in';
import { agencyAnswers } from './agency';
import { bonusPoolAnswers } from './bonus-pool';
import { incomeAnswers } from './income';
import { pointAnswers } from './points';
import { applicationAnswers } from './applications';
import { cityShareAnswers } from './city-shares';
import { campaignAnswers } from './campaign';
import { operatorAnswers } from './operators';
import { partnerAnswers } from './partners';
import { chargingAnswers } from './charging';
import { bookingAnswers } from './bookings';
import { freeWashAnswers } from './free-wash';
import { paintAnswers } from './paint';
import { claimAnswers } from './claims';
import { customerAnswers } from './customers';
import { recruitmentAnswers } from './recruitment';
import { collectionAnswers } from './collections';
import { couponAnswers } from './coupons';
import { bindingAnswers } from './dashcams/binding';
import { dashcamAnswers } from './dashcams/cloud';
import { contactAnswers } from './dashcams/contacts';
import { simAnswers } from './dashcams/sim';
import { etcServices, tollAnswers } from './dashcams/etc';
import { feeAnswers } from './dashcams/fee';
import { dashcamServices } from './dashcams/service';
import { liveStreams, streamAnswers } from './dashcams/stream';
import { trackAnswers } from './dashcams/tracks';
import { fuelAnswers } from './fuel';
import { fuelCardAnswers } from './fuel-cards';
import { homes } from './homes';
import { inspectionAnswers } from './inspection';
import { insurance } from './insurance';
import { invitationAnswers } from './invitation';
import { kelvardAnswers } from './kelvard';
import { invitationPicture, labAnswers } from './lab';
import { lookupAnswers } from './lookups';
import { mallAnswers } from './mall';
import { membershipAnswers } from './membership';
import { mine } from './mine';
import { news } from './news';
import { payment } from './payment';
import { planAnswers } from './plan';
import { planPhotoAnswers } from './plan-photos';
import { signing } from './plan-signing';
import { publicityAnswers } from './publicity';
import { rechargeAnswers } from './recharge';
import { rescueAnswers } from './rescue';
import { serviceOrderAnswers } from './service-orders';
import { shared } from './shared';
import { shareMaterialAnswers } from './share-materials';
import { shell } from './shell';
import { signatureAnswers } from './signatures';
import { taskAnswers } from './tasks';
import { teamAnswers } from './team';
import { valuationAnswers } from './valuation';
import { vehicleAnswers } from './vehicles';
import { violationAnswers } from './violations';
import { voucherAnswers } from './vouchers';
import { wallet } from './wallet';
import { warriorAnswers } from './warriors';
import { washAnswers } from './wash';

/** A line for each, so that two branches can add theirs. */
const userAnswers: Answers<UserService> = {
  ...account,
  ...agencyAnswers,
  ...bonusPoolAnswers,
  ...incomeAnswers,
  ...pointAnswers,
  ...applicationAnswers,
  ...cityShareAnswers,
  ...operatorAnswers,
  ...campaignAnswers,
  ...partnerAnswers,
  ...warriorAnswers,
  ...dashcamServices,
  ...feeAnswers,
  ...etcServices,
  ...bargainAnswers,
  ...checkInAnswers,
  ...chargingAnswers,
  ...bookingAnswers,
  ...freeWashAnswers,
  ...paintAnswers,
  ...claimAnswers,
  ...customerAnswers,
  ...recruitmentAnswers,
  ...collectionAnswers,
  ...couponAnswers,
  ...fuelAnswers,
  ...fuelCardAnswers,
  ...homes,
  ...inspectionAnswers,
  ...insurance,
  ...invitationAnswers,
  ...kelvardAnswers,
  ...labAnswers,
  ...lookupAnswers,
  ...mallAnswers,
  ...membershipAnswers,
  ...mine,
  ...news,
  ...payment,
  ...planAnswers,
  ...planPhotoAnswers,
  ...publicityAnswers,
  ...rechargeAnswers,
  ...rescueAnswers,
  ...serviceOrderAnswers,
  ...shared,
  ...shareMaterialAnswers,
  ...shell,
  ...signatureAnswers,
  ...taskAnswers,
  ...teamAnswers,
  ...valuationAnswers,
  ...vehicleAnswers,
  ...violationAnswers,
  ...voucherAnswers,
  ...wallet,
};
/**
 * A key that two of these objects share is answered by the later one, so moving a line can change
 * behaviour. Being about dashcams isn't enough to belong here: `dashcamServices`, `feeAnswers` and
 * `etcServices` answer requests of `UserService` and are merged into `userAnswers`, while
 * `tollAnswers`, from the same module as `etcServices`, is for the cloud.
 */
const cloudAnswers: Answers<DashcamCloud> = {
  ...dashcamAnswers,
  ...bindingAnswers,
  ...contactAnswers,
  ...trackAnswers,
  ...simAnswers,
  ...streamAnswers,
  ...tollAnswers,
};

/** Most of the answers say only what went wrong. */
const usual = (answer: object | null) => Response.json(answer ?? {});

/** The one page among the answers is Alipay's agreement. */
export const user = new Hono().route('/razo51/Repair/sign_ali', signing).route('/', serveAnswers('/user/razo51/', userAnswers, { tokenHeader: 'user-token', wrap: usual }));
/**
 * Both objects are merged right in the call, with `invitationPicture` winning for a shared key.
 * `usual` sends an answer as the whole JSON body with HTTP status 200: `{ msg: 'ok' }` goes out
 * unchanged and null goes out as `{}`, so a client can read fields from the body without testing
 * for null.
 */
export const carwash = serveAnswers('/carwash/wash/', { ...washAnswers, ...invitationPicture }, { tokenHeader: 'user-token', wrap: usual });

/** The dashcam cloud puts what it gives into `data`, and lets nobody in without a login. */
export const cloud = new Hono().route('/live', liveStreams).route('/', serveAnswers('/cloud/', cloudAnswers, {
  tokenHeader: 'http-user-token', byMethod: true,
  // Answers and refusals both end up here, and `code` in the body tells them apart. Only 401 is
  // repeated as the HTTP status; a refusal with status 500, for example, is sent as HTTP 200 with
  // `code` 500 and its `msg`, but no `data`. Anything that isn't a `Refused` counts as a success,
  // null included.
  wrap: answer => answer instanceof Refused
    ? Response.json({ code: answer.status, msg: answer.msg }, { status: answer.status === 401 ? 401 : 200 })
    : Response.json({ code: 200, msg: 'ok', data: answer }),
}));
