/*
 * Answers the insurance start page with fixed texts, plus the number of the caller's quote groups,
 * in which quotes sharing a group count once.
 */
import type { UserService } from '@/widget/script/url';
import type { Answers } from './answers';
import { companyPage } from './company-pages';
import { quotes } from './quotes';

/**
 * The `!` below assumes a company page for each of these names.
 */
const news = ['bxlipei', 'bxxuzhi', 'bxbaoan', 'bxtiaokuan'];

export const insuranceAnswers = {
  'Bx/bxCenter': (_, { user }) => ({
    msg: '报价前请准备好行驶证。报价结果24小时内有效，最多可同时向5家保险公司询价。',
    bx_pay_count: 0, bx_ren_count: 0, bx_yes_price: '32680', banner: 'banner/车险.png',
    bx_log_count: new Set(quotes.filter(quote => quote.user === user?.guid).map(({ group }) => group)).size,
    bx_icon: news.map(name => ({ icon: `icon/${name}.png`, ...companyPage(name)! })),
  }),
} satisfies Partial<Answers<UserService>>;
