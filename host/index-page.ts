import { createHash } from 'node:crypto';
import { listMissingPartners } from './missing-settings';
import { listNetworkAddresses } from './network';
import { setting, usersAreReal } from './settings';

/** Adds the settings to index.html that the app needs before its first request. */
export function addSettings(html: string) {
  const pictureHost = setting('PICTURE_HOST')?.replace(/\/$/, '');
  const wechatAppId = setting('WECHAT_SERVICE') && setting('WECHAT_APP_SECRET') && setting('WECHAT_APP_ID');
  const attributes = usersAreReal()
    ? { users: 'real', pictures: pictureHost, wechat: wechatAppId, missing: listMissingPartners().join(' ') }
    : { network: listNetworkAddresses()[0] };
  return html.replace(
    '<html',
    `<html${Object.entries(attributes)
      .map(([name, value]) => (value ? ` data-${name}="${value}"` : ''))
      .join('')}`,
  );
}

/** Headers of index.html: no other site may frame the app, and only its own scripts run beside the user's login. */
export function createPageHeaders(html: string) {
  const inlineScript = /<script>([^]*?)<\/script>/.exec(html)?.[1] ?? '';
  const hash = createHash('sha256').update(inlineScript).digest('base64');
  return {
    'Cache-Control': 'no-cache',
    'Content-Security-Policy': [
      // `unsafe-eval` for the scanner's WebAssembly, for which older browsers have no other word.
      `script-src 'self' 'unsafe-eval' 'sha256-${hash}'`,
      "worker-src 'self' blob:",
      "object-src 'none'",
      "base-uri 'none'",
      "frame-ancestors 'self'",
    ].join('; '),
    'Referrer-Policy': 'strict-origin',
    'X-Content-Type-Options': 'nosniff',
  };
}
