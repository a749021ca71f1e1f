/*
 * Answers one GET route with the navigation menu of the request's user, built anew for each
 * request. The language header decides the fixed labels, while the user's direct reports become
 * the links of a second tab, which is left out if there are none. Without the header the request
 * fails before the application is looked at.
 */
import { directReports } from '@stand-ins/records';
import {
  type NavMenu,
  type NavMenuItem,
  USER_MENU_PATH,
} from '../../../web-components/tembra/navigation/zuv-nav-menu/user-menu-api';
import type { MakeGatewayArea } from './area';
import { badRequest, notFound } from '../problem';

/** The entries of the design system's navigation menu for a user. Only managers have a team. */
export const userMenuArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get<{ Params: { application: string } }>(
      `${USER_MENU_PATH}:application`,
      ({ company, user, params, headers }): NavMenu[] => {
        const language = headers['accept-language'];
        if (!language) throw badRequest('The header Accept-Language is missing.');
        if (params.application !== 'tovira') throw notFound('No such application.');

        // Just the start of the header counts: `fr-CA,en;q=0.8` gives French, but `en,fr;q=0.9`
        // gives English, like any other language.
        const say = (english: string, french: string) => (language.startsWith('fr') ? french : english);
        // The id comes from the address, so links need different addresses to get different ids:
        // `/pay/direct-deposit` becomes `menu-pay-direct-deposit`.
        const link = (routerLink: string, english: string, french: string): NavMenuItem => ({
          uniqueId: `menu${routerLink.replaceAll('/', '-')}`,
          label: say(english, french),
          attributes: { routerLink },
        });
        const myself = {
          uniqueId: 'menu-myself',
          label: say('Myself', 'Moi'),
          icon: 'person',
          children: [
            link('/home', 'Home', 'Accueil'),
            {
              uniqueId: 'menu-pay',
              label: say('Pay', 'Paie'),
              children: [
                link('/pay/statements', 'Pay statements', 'Relevés de paie'),
                link('/pay/direct-deposit', 'Direct deposit', 'Dépôt direct'),
              ],
            },
            link('/inbox', 'Inbox', 'Boîte de réception'),
          ],
        };
        const team = {
          uniqueId: 'menu-team',
          label: say('My team', 'Mon équipe'),
          icon: 'people',
          children: directReports(company, user).map(({ eeid, firstName, lastName }) => {
            const name = `${firstName} ${lastName}`;
            // A person's name is not translated, so both languages get the same label.
            return link(`/people/${eeid}`, name, name);
          }),
        };
        const account = {
          uniqueId: 'menu-account',
          label: say('Account', 'Compte'),
          children: [link('/settings', 'Settings', 'Paramètres')],
        };
        return [{ tabMenus: team.children.length ? [myself, team] : [myself], staticMenus: [account] }];
      },
    );
  },
});
