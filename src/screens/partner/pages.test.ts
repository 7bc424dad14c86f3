import { everyPageStands } from '../../../tests/pages';

everyPageStands('partner', {
  todo: [
    'oa-index', 'oa-partner-pay', 'oa-pay', 'oa-check', 'oa-nopass-check', 'oa-perfect-data', 'oa-audit-failure', 'oa-share-item', 'oa-share',
    'oa-share-mode', 'City-sponsor-choose', 'City-sponsor-pay', 'oa-new-tree', 'oa-newtree-byjz', 'oa-group-tree', 'odb-sell-system',
    'oa-team-management', 'oa-my-community', 'oa-active-members', 'srb-oa-active-members', 'oa-member-info', 'oa-month-income', 'oa-total-income',
    'oa-yestoday-income', 'oa-withdrawal', 'oa-roll-out', 'win-cash', 'oa-cash-partner',
  ],
});
