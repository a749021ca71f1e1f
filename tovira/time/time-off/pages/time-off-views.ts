import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { loadViews, type LoadView } from '@tovira/core/root/product-view';
import { map, of, switchMap } from 'rxjs';
import type { TimeProduct } from '../../store/shared.slice';
import { TimeOffService, type TeamTimeProduct } from '../time-off.service';

const core: LoadView = () => import('../core/core-time-off.view').then(file => file.CoreTimeOffView);
const vaqView = () => import('../vaq/vaq-time-off.view');
const vaq: LoadView = () => vaqView().then(file => file.VaqTimeOffView);

/** Selects the persona whose vaq time off the hub shows. */
export const vaqContext: LoadView = () => vaqView().then(file => file.VaqTimeOffContextComponent);

const PRODUCT_VIEWS: Record<TimeProduct, LoadView> = {
  CORE_ADD: core,
  CORE_VIEW: core,
  PTA: () => import('../pta/pta-time-off.view').then(file => file.PtaTimeOffView),
  PTM: () => import('../ptm/ptm-time-off.view').then(file => file.PtmTimeOffView),
};

/** The views of the hub in their order: the selected product, and vaq next to it. */
export function timeOffViews(product: TimeProduct | undefined, showsVaq: boolean): LoadView[] {
  const own = product ? [PRODUCT_VIEWS[product]] : [];
  if (!showsVaq) return own;
  return own.includes(core) ? [core, vaq] : [vaq, ...own];
}

export const withTimeOffViews: CanActivateFn = ({ queryParamMap }) => {
  const { enabledTimeProductFlags$, hasPtmHub, product, showsVaq } = inject(TimeOffService);
  const ptmHub = inject(Router).createUrlTree([inject(NavigationDataService).getRoute('PtmTimeOffHubPage')]);
  return enabledTimeProductFlags$.pipe(
    switchMap(() =>
      // Only the shared hub shows an employee's time off.
      hasPtmHub() && !queryParamMap.has('eeid')
        ? of(ptmHub)
        : loadViews(...timeOffViews(product(), showsVaq()), showsVaq() ? vaqContext : undefined),
    ),
  );
};

const vaqApprovals: LoadView = () => import('../vaq/vaq-approvals').then(file => file.VaqTeamTimeOffApprovalsComponent);
const ptaTeam: LoadView = () => import('../pta/pta-time-off-lists').then(file => file.PtaTeamTimeOffComponent);
const ptmTeam = () => import('../ptm-team/ptm-team-time-off.views');

/** The views of the manager's pages: whole pages with header and content. */
export const TEAM_VIEWS = {
  overview: {
    VAQ: vaqApprovals,
    PTA: ptaTeam,
    PTM: () => ptmTeam().then(file => file.PtmTeamTimeOffOverviewComponent),
  },
  requests: { VAQ: vaqApprovals, PTA: ptaTeam, PTM: () => ptmTeam().then(file => file.PtmTeamTimeOffListComponent) },
  detail: { PTM: () => ptmTeam().then(file => file.PtmTeamTimeOffDetailComponent) },
} satisfies Record<string, Partial<Record<TeamTimeProduct, LoadView>>>;
export type TeamViews = Partial<Record<TeamTimeProduct, LoadView>>;

/** Loads the view of the user's product. If it has none, the overview opens, which has all requests of the team. */
export const withTeamView =
  (views: TeamViews): CanActivateFn =>
  () => {
    const { enabledTimeProductFlags$, teamProduct } = inject(TimeOffService);
    const overview = inject(Router).createUrlTree([inject(NavigationDataService).getRoute('TeamTimeOffPage')]);
    return enabledTimeProductFlags$.pipe(
      map(() => teamProduct()),
      switchMap(product => (product && !views[product] ? of(overview) : loadViews(product && views[product]))),
    );
  };
