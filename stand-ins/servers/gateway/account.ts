/*
 * Routes with which a user obtains, renews and revokes tokens, signs out and changes the password.
 * Code exchange and refresh go through `askForTokens` to the identity server and turn its error
 * answers into the gateway's own refusals, while the other routes act on the shared `identity`
 * directly. All but the password change are public, as their callers may have no valid access
 * token.
 */
import type { FastifyRequest } from 'fastify';
import { type CodeExchangeRequest, AuthPath, type RefreshRequest, type TokenAnswer } from '@frame/contracts/auth-paths';
import {
  CHANGE_PASSWORD_PATH,
  type ChangePasswordFailure,
  type ChangePasswordRequest,
} from '@tovira/core/account/change-password-api';
import { AUTHN_ALIAS, type MakeGatewayArea } from './area';
import { badRequest, Refusal } from '../problem';
import { PasswordHistory, refusePassword } from './passwords';

/** The error for a failed token refresh, by the identity server's error. */
const refreshRefusal = (kind: 'missing' | 'expired' | 'invalid', title: string) =>
  new Refusal(401, { type: `/error.mobile-gateway.${kind}-refresh-token-error`, title });

interface TokenFailure {
  error: string;
  error_description?: string;
}

/** Signing in, renewing tokens, signing out, and changing the password. */
export const accountArea: MakeGatewayArea = ({ identity }) => {
  const history = new PasswordHistory();
  // The alias "authn" stands for no single company, so its issuer is requested without one.
  const issuer = ({ params, company }: FastifyRequest) =>
    identity.issuer((params as { company: string }).company === AUTHN_ALIAS ? undefined : company);

  /**
   * The gateway passes codes and refresh tokens on to the identity server, which is the only one that can verify them.
   */
  async function askForTokens(request: FastifyRequest, fields: object): Promise<TokenAnswer | TokenFailure> {
    // Drops fields that aren't strings, because `URLSearchParams` would send a missing one as the
    // text "undefined".
    const form = Object.entries(fields).filter((field): field is [string, string] => typeof field[1] === 'string');
    const answer = await fetch(`${issuer(request)}/token`, { method: 'POST', body: new URLSearchParams(form) });
    // The HTTP status is not looked at; callers recognise a failure by the `error` key in the
    // body.
    return (await answer.json()) as TokenAnswer | TokenFailure;
  }

  return {
    routes(gateway) {
      const open = { config: { public: true } };

      gateway.post<{ Body: CodeExchangeRequest }>(`/${AuthPath.codeExchange}`, open, async request => {
        // Without a body, `iss` is undefined and the next check answers 400 instead of a
        // TypeError.
        const { iss, ...exchange } = request.body ?? {};
        if (iss !== issuer(request)) throw badRequest('The code comes from another issuer.');
        const answer = await askForTokens(request, exchange);
        if ('error' in answer) throw badRequest('The code was refused.', answer.error_description ?? answer.error);
        return answer;
      });

      gateway.post<{ Body: RefreshRequest }>(`/${AuthPath.refresh}`, open, async request => {
        const { username, ...refresh } = request.body ?? {};
        if (!refresh.refresh_token) throw refreshRefusal('missing', 'The refresh token is missing.');
        const answer = await askForTokens(request, refresh);
        if ('error' in answer) {
          // The three kinds lead to different error types: no token gives "missing", a description
          // containing "expired" gives "expired", and everything else "invalid".
          const kind = answer.error_description?.includes('expired') ? 'expired' : 'invalid';
          throw refreshRefusal(kind, 'The refresh token does not count any more.');
        }
        // Only the new access token tells whose refresh token it was, so the owner is checked
        // after the exchange. Just the sent name is lowercased, which relies on lower case in the
        // token.
        const owner = identity.verifyAccessToken(answer.access_token)?.username;
        if (username && username.toLowerCase() !== owner) {
          // The token has already been issued at this point, so it is revoked before the refusal.
          identity.revokeAccessToken(answer.access_token);
          throw refreshRefusal('invalid', 'The refresh token belongs to somebody else.');
        }
        return answer;
      });

      gateway.post<{ Body: { token?: string } }>(`/${AuthPath.revoke}`, open, async (request, reply) => {
        const revoked = identity.revokeAccessToken(request.body?.token ?? '');
        return reply.type('application/json').send(JSON.stringify(revoked));
      });

      gateway.post<{ Body: { id_token_hint?: string } }>(`/${AuthPath.endSession}`, open, async (request, reply) => {
        if (!(await identity.endSession(request.body?.id_token_hint ?? '')))
          throw badRequest('The id token is not valid.');
        return reply.code(204).send();
      });

      gateway.post<{ Body: ChangePasswordRequest }>(CHANGE_PASSWORD_PATH, async ({ user, body }, reply) => {
        const failure: ChangePasswordFailure | undefined = refusePassword(user, body, history);
        if (failure) return reply.code(400).send(failure);
        // Has to run before the assignment, while the account still holds the old password.
        // Sessions end last, once the new password is in place.
        history.remember(user);
        user.account.password = body.newPassword;
        identity.endAllSessions(user);
        return reply.code(204).send();
      });
    },
  };
};
