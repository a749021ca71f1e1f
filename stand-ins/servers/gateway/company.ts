/*
 * Serves the company's settings, basic data and branding. Settings and branding can be read before
 * sign-in, whereas the basic data needs a token. The logo is drawn for each request from the
 * company's name and accent colour.
 */
import { GATEWAY_CLIENT_NAME } from '@frame/contracts/sign-in';
import type { Company } from '@stand-ins/records';
import { BRANDING_PATH, type CustomBranding } from '@tovira/core/branding/branding-api';
import type { MakeGatewayArea } from './area';

/** The company's own data. */
export const companyArea: MakeGatewayArea = ({ faults }) => ({
  routes(gateway) {
    // The gateway's onRequest hook reads this mark and then accepts a request without a user.
    const open = { config: { public: true } };

    gateway.get('/api/v1/companies/master/settings/pre-login', open, ({ company }) => ({
      mobileAppEnabled: faults.mobileAppEnabled(company),
      oneMobileAppEnabled: faults.mobileAppEnabled(company),
      realmClientId: GATEWAY_CLIENT_NAME,
    }));
    gateway.get('/api/v1/companies/current/info', ({ company }) => ({
      companyId: company.coid,
      companyName: company.name,
      country: company.country,
      alias: company.alias,
    }));
    gateway.get(BRANDING_PATH, open, ({ company }): CustomBranding => branding(company));
  },
});

function branding({ name, colors }: Company): CustomBranding {
  // The first letters of the first two words: “Bracken Vale Foods” gives BVF, which is cut to BV.
  const initials = name
    .split(' ')
    .map(word => word[0])
    .join('')
    .slice(0, 2);
  const logo = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><rect width="64" height="64" rx="14" fill="${colors.accent}"/><text x="32" y="42" font-family="sans-serif" font-size="28" font-weight="700" text-anchor="middle" fill="#fff">${initials}</text></svg>`;
  return {
    colors: { ...colors },
    logo: { logoExtension: 'svg+xml', logoContent: Buffer.from(logo).toString('base64') },
  };
}
