/*
 * Tells the signed-in user what they may do, in two forms. A POST takes numeric ids and returns a
 * read permission for each, and a GET names the role the user has towards one employee. The POST
 * and the flag share one rule for news, so the two agree.
 */
import { coidsOf, findPerson, manages, type User } from '@stand-ins/records';
import {
  NEWS_RER_ID,
  PERMISSIONS_PATH,
  QUALIFIED_ROLES_PATH,
  type PermissionEntry,
  type QualifiedRole,
} from '@tovira/communication/permissions/permissions-api';
import { notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';

/** New employees don't have the permission yet. */
export const mayReadNews = (user: User) => !user.isNewHire;

/** The unified authorisation service. */
export const permissionsArea: MakeGatewayArea = () => ({
  // The drawer only uses the gateway's flags.
  flags: user => ({ CORE_NEWS_INFORMATION_VIEW: mayReadNews(user) }),
  routes(gateway) {
    const body = {
      type: 'object',
      required: ['authz'],
      properties: { authz: { type: 'array', items: { type: 'number' } } },
    };
    // The entries keep the order of the ids sent; an id other than NEWS_RER_ID gets `read: false`
    // and isn't refused.
    gateway.post<{ Body: { authz: number[] } }>(PERMISSIONS_PATH, { schema: { body } }, ({ body, user }) => ({
      authz: body.authz.map((rerId): PermissionEntry => ({
        rerId,
        permissions: { read: rerId === NEWS_RER_ID && mayReadNews(user) },
      })),
    }));

    gateway.get<{ Params: { eeid: string; coid: string } }>(
      QUALIFIED_ROLES_PATH,
      ({ company, user, params }): QualifiedRole[] => {
        const person = findPerson(company, params.eeid);
        // An unknown person and a company code that isn't theirs give the same 404.
        if (!person || !coidsOf(company, person).includes(params.coid)) throw notFound('No such employee.');
        if (manages(company, user, person))
          return [{ name: 'Manager', permissions: { read: true, add: true, edit: true } }];
        return person === user ? [{ name: 'Employee', permissions: { read: true } }] : [];
      },
    );
  },
});
