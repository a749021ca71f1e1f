import { Injectable, inject } from '@angular/core';
import { navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import { exhaustMap, filter, forkJoin, map, mergeMap, switchMap, tap, type Observable } from 'rxjs';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import { savedNotice } from '../shared/change-notices';
import { isEditNotAllowed } from './edit-not-allowed';
import * as Giving from './giving.actions';
import { givingFeature } from './giving.slice';
import { GivingService } from './giving.service';

@Injectable()
export class GivingEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(GivingService);
  private readonly forms = inject(FormOpener);
  private readonly settle = injectSettle();
  private readonly state = inject(Store).selectSignal(givingFeature.selectGivingState);

  readonly loadOnGivingPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('GivingPage'),
      mergeMap(() => [
        Giving.LoadCampaigns({ page: 1 }),
        Giving.LoadDonationYear({ year: this.state().shownYear ?? new Date().getFullYear() }),
      ]),
    ),
  );

  readonly loadOnCampaignsPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('CampaignsPage'),
      map(() => Giving.LoadCampaigns({ page: 1 })),
    ),
  );

  readonly loadOnHistoryPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('CampaignHistoryDetailPage'),
      map(({ params }) =>
        Giving.LoadCampaignHistory({ campaignId: String(params['campaignId']), year: Number(params['year']) }),
      ),
    ),
  );

  readonly loadCampaigns$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.LoadCampaigns),
      switchMap(({ page }) =>
        this.settle(
          this.service.getCampaigns(page),
          answer => Giving.LoadCampaignsSuccess({ ...answer, page }),
          error => Giving.LoadCampaignsFail({ error }),
        ),
      ),
    ),
  );

  readonly loadYear$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.LoadDonationYear),
      switchMap(({ year }) =>
        this.settle(
          forkJoin({ totals: this.service.getYearTotals(), donations: this.service.getYear(year) }),
          answer => Giving.LoadDonationYearSuccess(answer),
          error => Giving.LoadDonationYearFail({ error }),
        ),
      ),
    ),
  );

  readonly loadHistory$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.LoadCampaignHistory),
      switchMap(({ campaignId, year }) =>
        this.settle(
          forkJoin({
            campaign: this.service.getCampaign(campaignId),
            donations: this.service.getCampaignDonations(campaignId, year),
          }),
          answer => Giving.LoadCampaignHistorySuccess(answer),
          error => Giving.LoadCampaignHistoryFail({ error }),
        ),
      ),
    ),
  );

  readonly loadChoices$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.LoadDonationChoices),
      switchMap(({ campaignId }) =>
        this.settle(
          forkJoin({ campaign: this.service.getCampaign(campaignId), companies: this.service.getCompanies() }),
          answer => Giving.LoadDonationChoicesSuccess(answer),
          error => Giving.LoadDonationChoicesFail({ error }),
        ),
      ),
    ),
  );

  readonly openForm$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Giving.OpenDonateModal, Giving.OpenEditDonationModal),
        tap(
          action =>
            void (action.type === Giving.OpenDonateModal.type
              ? this.forms.open(
                  () => import('./donate/donate-form.component').then(file => file.DonateFormComponent),
                  action.payload,
                )
              : this.forms.open(
                  () => import('./donate/edit-donation-modal.component').then(file => file.EditDonationModalComponent),
                  { donation: action.donation },
                )),
        ),
      ),
    { dispatch: false },
  );

  readonly save$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.SubmitDonation, Giving.ChangeDonation, Giving.StopDonation),
      exhaustMap(action => {
        switch (action.type) {
          case Giving.SubmitDonation.type:
            return this.save(this.service.donate(action.donation), 'mobile.giving.donateSuccessMessage');
          case Giving.ChangeDonation.type:
            return this.save(
              this.service.change(action.donationId, action.details),
              'mobile.giving.editDonationSuccessMessage',
            );
          case Giving.StopDonation.type:
            return this.save(this.service.stop(action.campaignId), 'mobile.giving.stopDonationSuccessMessage');
        }
      }),
    ),
  );

  readonly tellSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.DonationSaved),
      map(({ translationKey }) => savedNotice(translationKey)),
    ),
  );

  /** If a donation can no longer be changed, the one on the screen is outdated, too. */
  readonly reload$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.DonationSaved, Giving.DonationRefused),
      filter(action => action.type === Giving.DonationSaved.type || isEditNotAllowed(action.payload.error)),
      mergeMap(() => {
        const { shownYear, shownHistory } = this.state();
        return [
          Giving.LoadCampaigns({ page: 1 }),
          ...(shownYear ? [Giving.LoadDonationYear({ year: shownYear })] : []),
          ...(shownHistory ? [Giving.LoadCampaignHistory(shownHistory)] : []),
        ];
      }),
    ),
  );

  private save(request: Observable<unknown>, translationKey: string) {
    return this.settle(
      request,
      () => Giving.DonationSaved({ translationKey }),
      error => Giving.DonationRefused({ error }),
    );
  }
}
