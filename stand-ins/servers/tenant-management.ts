/*
 * Tells a client which addresses belong to an access code. One route finds the company by a
 * request header, and builds a record from its products and the server's current origin.
 * `TestClient` starts here and takes the addresses for all its later requests from the record.
 */
import type { FastifyPluginAsync } from 'fastify';
import { type TmsServiceInstance, type TmsTenant, TmsServiceCode } from '@frame/contracts/tms-tenant';
import { type Company, messagingAddress, workforceAddress } from '@stand-ins/records';
import type { Context } from './context';
import { badRequest, notFound } from './problem';

/** Returns the tenant record for a company's access code. Contains only companies with the main product. */
export function tenantManagementServer({ companies, origin }: Context): FastifyPluginAsync {
  return async app => {
    app.get('/v2/activation', request => {
      const code = request.headers['activation-code'];
      if (code === undefined) throw badRequest('The header Activation-Code is missing.');
      // The code has to match exactly, including upper and lower case. A company without the main
      // product gets the same 404 as an unknown code.
      const company = companies.find(({ accessCode, products }) => accessCode === code && products.includes('tov'));
      if (!company) throw notFound('No company has this access code.');
      // The origin is read for each request, since it is still empty when the routes are set up.
      return tenantRecord(company, origin());
    });
  };
}

/**
 * Starts with the three services that each company here has. The workforce product adds three and
 * the messaging product one, so a company with all products has seven. The alias has to be in the
 * gateway's path, because the gateway is mounted under "/gateway/:company".
 */
function tenantRecord(company: Company, origin: string): TmsTenant {
  const gateway = `${origin}/gateway/${company.alias}`;
  const instances: TmsServiceInstance[] = [
    { serviceCode: 'Mobile.App.Gateway.External', url: gateway },
    { serviceCode: TmsServiceCode.identity, url: `${origin}/identity` },
    { serviceCode: TmsServiceCode.performanceGateway, url: `${gateway}/performance` },
  ];
  if (company.products.includes('velquist')) {
    const workforce = workforceAddress(company, origin);
    instances.push(
      { serviceCode: TmsServiceCode.workforceVanity, url: workforce },
      { serviceCode: TmsServiceCode.workforceSso, url: `${workforce}/sso` },
      { serviceCode: TmsServiceCode.workforceWeb, url: `${workforce}/pzr/home` },
    );
  }
  if (company.products.includes('vocora')) {
    instances.push({ serviceCode: TmsServiceCode.messagingVanity, url: messagingAddress(company, origin) });
  }
  return { id: company.id, activationCode: company.accessCode, alias: company.alias, name: company.name, instances };
}
