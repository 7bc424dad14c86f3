/*
 * Maps the names of partner pages to functions that load them. Each import runs when its function
 * is called, so a page's code is fetched on opening and not at startup. Pages that expect data
 * declare its type through Page<Param>, taken from the component itself. Loaders used under
 * several names are defined first, and the table refers to them.
 */
import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';

/**
 * Serves the contracts of shareholders and initiators. The import inside the type is erased on
 * compilation; the one in the body loads the component.
 */
const cityContract = (): Page<import('./contracts/city-contract.vue').Param> => import('./contracts/city-contract.vue');
/**
 * requireLogin receives the promise of the component, not a loader, so the download starts as soon
 * as the page is opened. The arrow function around it keeps that from happening when this module
 * loads.
 */
const operatorApplication = () => requireLogin(import('./operators/operator-application.vue'));
/**
 * One component shows an application as waiting, successful or failed; the three names at its uses
 * tell these apart.
 */
const application = (): Page<import('./applications/application-detail.vue').Param> =>
  import('./applications/application-detail.vue');
/**
 * Shared by the pages for yesterday, this month and the total, whose requests return the same
 * split of income by source.
 */
const incomeSplit = () => import('./income/income-split.vue');
/**
 * Monthly details for both credited and awaited income. The examples pass type 'income' for the
 * one and 'wallet' for the other.
 */
const incomeMonths = (): Page<import('./income/income-months.vue').Param> => import('./income/income-months.vue');

/**
 * The keys are the names by which pages are opened, for instance from `page` in operatorTypes, so
 * their spelling has to stay even where it looks odd. The object has no type annotation on purpose
 * of inference: `typeof partner` keeps each key with its own parameter type, which the examples
 * rely on.
 */
export const partner = {
  'oa-index': () => import('./centre/oa-index.vue'),
  'oa-promotion-partner': () => import('./promotion/oa-promotion-partner.vue'),
  'oa-partner-pay': () => import('./promotion/oa-partner-pay.vue'),
  'oa-pro-parter': () => import('./promotion/oa-pro-parter.vue'),
  'oa-promotion': () => import('./warriors/oa-promotion.vue'),
  'oa-pay': () => import('./warriors/oa-pay.vue'),
  'oa-check': (): Page<import('./warriors/oa-check.vue').Param> => import('./warriors/oa-check.vue'),
  'oa-nopass-check': () => import('./warriors/oa-nopass-check.vue'),
  'oa-perfect-data': (): Page<import('./warriors/oa-perfect-data.vue').Param> =>
    import('./warriors/oa-perfect-data.vue'),
  'oa-audit': () => import('./warriors/oa-audit.vue'),
  'oa-audit-failure': () => import('./warriors/oa-audit-failure.vue'),
  'oa-share-item': () => import('./sharing/oa-share-item.vue'),
  'oa-promote-material': () => import('./sharing/oa-promote-material.vue'),
  'oa-share': () => import('./sharing/oa-share.vue'),
  'oa-share-mode': (): Page<import('./sharing/oa-share-mode.vue').Param> => import('./sharing/oa-share-mode.vue'),
  'oa-partner-signature': (): Page<import('./signature/oa-partner-signature.vue').Param> =>
    import('./signature/oa-partner-signature.vue'),
  // Takes no typed parameter, unlike 'oa-partner-signature' above, whose example passes a type and
  // a city.
  sign: () => import('./signature/sign.vue'),
  'vtl-aggrement': (): Page<import('./contracts/vtl-aggrement.vue').Param> => import('./contracts/vtl-aggrement.vue'),
  'oa-contract': () => import('./contracts/oa-contract.vue'),
  'oa-holder-contract': cityContract,
  'oa-operator-contract': cityContract,
  'City-sponsor-index': () => import('./city-shares/City-sponsor-index.vue'),
  'City-sponsor-choose': (): Page<import('./city-shares/City-sponsor-choose.vue').Param> =>
    import('./city-shares/City-sponsor-choose.vue'),
  'City-sponsor-pay': (): Page<import('./city-shares/City-sponsor-pay.vue').Param> =>
    import('./city-shares/City-sponsor-pay.vue'),
  // Leads to the types of operator. The login requirement is attached to the three application
  // pages that follow, which share one component.
  cityyys: () => import('./operators/cityyys.vue'),
  yyssc: operatorApplication,
  yysqx: operatorApplication,
  yyssq: operatorApplication,
  'user-apply-agent': () => requireLogin(import('./applications/user-apply-agent.vue')),
  'user-apply-record': (): Page<import('./applications/user-apply-record.vue').Param> =>
    import('./applications/user-apply-record.vue'),
  'user-apply-wait': application,
  'user-apply-success': application,
  'user-apply-fail': application,
  'oa-new-tree': () => import('./team/oa-new-tree.vue'),
  'oa-newtree-byjz': () => import('./team/oa-newtree-byjz.vue'),
  'oa-group-tree': () => import('./team/oa-group-tree.vue'),
  'odb-sell-system': (): Page<import('./team/odb-sell-system.vue').Param> => import('./team/odb-sell-system.vue'),
  'oa-team-management': () => import('./team/oa-team-management.vue'),
  'oa-my-community': () => import('./community/oa-my-community.vue'),
  'oa-active-members': (): Page<import('./community/oa-active-members.vue').Param> =>
    import('./community/oa-active-members.vue'),
  'srb-oa-active-members': (): Page<import('./community/srb-oa-active-members.vue').Param> =>
    import('./community/srb-oa-active-members.vue'),
  'oa-member-info': (): Page<import('./community/oa-member-info.vue').Param> =>
    import('./community/oa-member-info.vue'),
  'oa-month-income': incomeSplit,
  'oa-total-income': incomeSplit,
  'oa-yestoday-income': incomeSplit,
  'oa-income-detail': () => import('./income/oa-income-detail.vue'),
  'oa-income-detail-month': incomeMonths,
  'oa-wait-income': () => import('./income/oa-wait-income.vue'),
  'oa-wait-income-detail-month': incomeMonths,
  'oa-withdrawal': () => import('./income/oa-withdrawal.vue'),
  'oa-roll-out': (): Page<import('./income/oa-roll-out.vue').Param> => import('./income/oa-roll-out.vue'),
  'oa-Operatorse': () => import('./income/oa-Operatorse.vue'),
  'win-cash': (): Page<import('./pool/win-cash.vue').Param> => import('./pool/win-cash.vue'),
  'oa-cash-partner': (): Page<import('./pool/oa-cash-partner.vue').Param> => import('./pool/oa-cash-partner.vue'),
  user_integral: () => import('./points/user_integral.vue'),
  intergral_guize: () => import('./points/intergral_guize.vue'),
  'ETC-fx-jl': () => import('./points/ETC-fx-jl.vue'),
  // The examples pass a whole window description here, with the campaign's figures nested in its
  // `data`.
  sfl_detail: (): Page<import('./points/sfl_detail.vue').Param> => import('./points/sfl_detail.vue'),
};
