/*
 * Puts the workforce product together as one Fastify plugin. Sign-on and frame routes are
 * registered first, then the small API for menus, texts, device and profile, and last a catch-all
 * that renders pages. Handlers that need a user get the session through the shared access object,
 * while the catch-all looks for one itself so that it can offer a sign-in instead of an error.
 * Chosen languages are kept in memory by employee id.
 */
import type { FastifyPluginAsync, FastifyRequest } from 'fastify';
import { WorkforcePath } from '@frame/contracts/workforce-api';
import { CLEAR_COOKIES_PATH } from '@stand-ins/phone/server-hooks';
import { WORKFORCE_LOCALES, WORKFORCE_PAGES, workforceMenu } from '@stand-ins/records/workforce';
import { WorkforceProfilePath } from '@tovira/core/settings/workforce-profile-api';
import { EMBEDDED_PARAMETER } from '@tovira/time/workforce/workforce-frame-api';
import type { Context } from './context';
import { escapeHtml } from './pages';
import { badRequest, notFound, withBody } from './problem';
import { sendPage, WorkforceAccess } from './workforce-access';
import { frameRoutes } from './workforce-frame';
import { frameScript } from './workforce-frame-script';
import { contentOf, framedBody } from './workforce-pages';
import { signOnRoutes } from './workforce-sign-on';

const TEXTS_FILE = 'container_web-common_embedded_strings.properties';
const TEXTS = {
  'embedded.timekeeping.label': 'Timekeeping',
  'embedded.timeAndAttendance.label': 'Time & Attendance',
};

/** The workforce product: its web pages and the API for the apps. Everything except the sign-in needs a session. */
export function workforceServer(context: Context): FastifyPluginAsync {
  const { workforceSessions, origin } = context;
  const languages = new Map<string, number>();

  const access = new WorkforceAccess(context);
  // The arrow function keeps the method bound to its object when it is handed to the frame routes.
  const sessionOf = (request: FastifyRequest) => access.sessionOf(request);

  return async app => {
    signOnRoutes(app, access, context);
    frameRoutes(app, sessionOf, origin);

    app.get('/embedded/getMenuItems', request => ({ menus: workforceMenu(sessionOf(request).user.account.role) }));
    app.get<{ Querystring: { context?: string } }>('/property/get', request => {
      sessionOf(request);
      // Only this one bundle of texts exists; another or a missing context is answered as not
      // found.
      if (request.query.context !== TEXTS_FILE) throw notFound('No such texts.');
      return { [TEXTS_FILE]: TEXTS };
    });
    app.get('/session/reset', request => {
      // Moves the expiry to a full session length from now, however much time was left.
      workforceSessions.extend(sessionOf(request));
      return { reset: true };
    });
    app.put('/mobileapp/pushtoken', withBody('type', 'value', 'appInstanceId'), request => {
      sessionOf(request);
      return { registered: true };
    });
    app.put(WorkforcePath.deviceInfo, withBody('personId', 'appInstanceId', 'mobileDevice'), request => {
      const { personId } = request.body as { personId: number };
      // The comparison is strict, so personId must arrive as a number: 1042 fits employee '1042',
      // but the string '1042' is refused.
      if (personId !== Number(sessionOf(request).user.eeid)) throw badRequest('The device is somebody else’s.');
      return { registered: true };
    });

    app.get(WorkforceProfilePath.user, request => {
      const { firstName, lastName } = sessionOf(request).user;
      return { firstName, lastName };
    });
    // The session is always truthy here, so the expression serves as a check and then yields the
    // list.
    app.get(WorkforceProfilePath.languages, request => sessionOf(request) && WORKFORCE_LOCALES);
    app.get(WorkforceProfilePath.preferences, request => {
      // Until a user has chosen a language, the first locale of the list applies.
      const id = languages.get(sessionOf(request).user.eeid) ?? WORKFORCE_LOCALES[0]!.id;
      return { localePolicy: WORKFORCE_LOCALES.find(locale => locale.id === id) };
    });
    app.put<{ Body: { id: number | string } }>(WorkforceProfilePath.language, withBody('id'), request => {
      const { user } = sessionOf(request);
      // The id may come as 2 or '2'. Text that is no number becomes NaN, which equals no id, and
      // so is refused before anything is stored.
      const locale = WORKFORCE_LOCALES.find(({ id }) => id === Number(request.body.id));
      if (!locale) throw badRequest('No such language.');
      languages.set(user.eeid, locale.id);
      return { localePolicy: locale };
    });
    app.get(WorkforceProfilePath.preferencePages, request => {
      // Every role but 'employee' counts as leading and gets no position resources.
      const leads = sessionOf(request).user.account.role !== 'employee';
      return { positionResources: leads ? [] : ['location', 'job'], nonPositionBasedResource: ['hours'] };
    });
    app.get(WorkforceProfilePath.toggles, request => sessionOf(request) && { ESSPhoneCalendarSync: true });

    app.post(CLEAR_COOKIES_PATH, (_request, reply) => access.clearCookie(reply).code(204).send());

    // Works without a session as well, so signing out twice still shows the page. The session is
    // closed on the server, not just forgotten by the browser, so its access token stops working
    // at once.
    app.all('/user/logout', (request, reply) => {
      const session = access.findSession(request);
      if (session) workforceSessions.close(session);
      access.clearCookie(reply);
      return sendPage(reply, access.companyOf(request), 'Signed out', '<h1>You are signed out</h1>');
    });

    app.get<{ Params: { '*': string }; Querystring: Record<string, string> }>('/*', (request, reply) => {
      const session = access.findSession(request);
      // The presence of the parameter decides, not its value.
      const isFramed = EMBEDDED_PARAMETER in request.query;
      // Inside the app a sign-in form would be out of place, so the page holds only the script,
      // which asks the app to restart the session. It also lacks the status line, by which a
      // script that is already running notices the lost session.
      if (!session && isFramed) return sendPage(reply, access.companyOf(request), '', frameScript('reStartSession'));
      if (!session) return access.showSignIn(request, reply);
      // The slashes in menu URLs may be encoded.
      const path = request.params['*'].replace(/^\/+|\/+$/g, '') || 'pzr/home';
      const groups = workforceMenu(session.user.account.role);
      const entry = groups.flatMap(({ menu }) => menu).find(({ uri }) => uri === path);
      // A fixed title wins over the menu text. A path with neither is not found; one with a title
      // but no contents of its own shows the placeholder text. As the menu follows the role, a
      // page known only from there exists just for the roles that have it.
      const title = WORKFORCE_PAGES[path] ?? entry?.text;
      if (!title) throw notFound('The workforce product has no such page.');
      if (isFramed)
        return sendPage(reply, session.company, title, framedBody(path, session) + frameScript('handlerReady'));
      return sendPage(reply, session.company, title, `<h1>${escapeHtml(title)}</h1>${contentOf(path, session)}`);
    });
  };
}
