/*
 * Connects the giving actions with the pages, the service and the forms. Navigation to a page
 * dispatches load actions, which loadOn turns into service calls and then into success or failure
 * actions. Donations, changes and stops pass through a write queue and end as DonationSaved or
 * DonationRefused. A saved write, or a refusal because the donation can no longer be changed, then
 * loads again what the screens show.
 */
import { Injectable, inject } from '@angular/core';
import { navigatedToPage } from '@frame/navigation';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import { filter, forkJoin, map, mergeMap, tap, type Observable } from 'rxjs';
import { savedNotice } from '../shared/change-notices';
import { isEditNotAllowed } from './edit-not-allowed';
import * as Giving from './giving.actions';
import { GivingService } from './giving.service';
import { givingFeature } from './giving.slice';

@Injectable()
export class GivingEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(GivingService);
  private readonly forms = inject(FormOpener);
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  /**
   * A signal, so that reload$ can read the state at the moment a write ends.
   */
  private readonly state = inject(Store).selectSignal(givingFeature.selectGivingState);

  /**
   * The page holds both the campaigns and the donation history, so both are loaded. The fallback
   * for the year must match the one in DonationHistoryComponent, which ignores donations of any
   * year but its own.
   */
  readonly loadOnGivingPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('GivingPage'),
      mergeMap(({ queryParams }) => [
        Giving.LoadCampaigns({ page: 1 }),
        Giving.LoadDonationYear({ year: Number(queryParams['year']) || new Date().getFullYear() }),
      ]),
    ),
  );

  readonly loadOnCampaignsPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('CampaignsPage'),
      map(() => Giving.LoadCampaigns({ page: 1 })),
    ),
  );

  /**
   * Parameters from an address are text, while the service and the state work with a numeric year.
   */
  readonly loadOnHistoryPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('CampaignHistoryDetailPage'),
      map(({ params }) =>
        Giving.LoadCampaignHistory({ campaignId: String(params['campaignId']), year: Number(params['year']) }),
      ),
    ),
  );

  /**
   * The page comes from the request, so that the success action can tell which part of the list it
   * brings.
   */
  readonly loadCampaigns$ = this.loadOn(
    Giving.LoadCampaigns,
    ({ page }) => this.service.getCampaigns(page),
    (answer, { page }) => Giving.LoadCampaignsSuccess({ ...answer, page }),
    error => Giving.LoadCampaignsFail({ error }),
  );

  /**
   * forkJoin waits for both answers and fails if either fails, so the totals and the donations
   * reach the state together or not at all.
   */
  readonly loadYear$ = this.loadOn(
    Giving.LoadDonationYear,
    ({ year }) => forkJoin({ totals: this.service.getYearTotals(), donations: this.service.getYear(year) }),
    answer => Giving.LoadDonationYearSuccess(answer),
    error => Giving.LoadDonationYearFail({ error }),
  );

  readonly loadHistory$ = this.loadOn(
    Giving.LoadCampaignHistory,
    ({ campaignId, year }) =>
      forkJoin({
        campaign: this.service.getCampaign(campaignId),
        donations: this.service.getCampaignDonations(campaignId, year),
      }),
    answer => Giving.LoadCampaignHistorySuccess(answer),
    error => Giving.LoadCampaignHistoryFail({ error }),
  );

  readonly loadChoices$ = this.loadOn(
    Giving.LoadDonationChoices,
    ({ campaignId }) => this.service.getChoices(campaignId),
    answer => Giving.LoadDonationChoicesSuccess(answer),
    error => Giving.LoadDonationChoicesFail({ error }),
  );

  /**
   * Each form is imported when it is first opened, which keeps its code out of the initial load.
   * The effect dispatches nothing: without dispatch: false, NgRx would send the opening action to
   * the store again, and the effect would answer it without end.
   */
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

  /**
   * All three kinds of write are filed under the same name, DONATIONS, since each of them can
   * affect the same donations.
   */
  readonly save$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.SubmitDonation, Giving.ChangeDonation, Giving.StopDonation),
      this.queueWrites(
        write => {
          switch (write.type) {
            case Giving.SubmitDonation.type:
              return this.save(write, this.service.donate(write.donation), 'mobile.giving.donateSuccessMessage');
            case Giving.ChangeDonation.type:
              return this.save(
                write,
                this.service.change(write.donation, write.details),
                'mobile.giving.editDonationSuccessMessage',
              );
            case Giving.StopDonation.type:
              return this.save(write, this.service.stop(write.campaignId), 'mobile.giving.stopDonationSuccessMessage');
          }
        },
        () => Giving.DONATIONS,
      ),
    ),
  );

  /**
   * If a donation can no longer be changed, the one on the screen is outdated, too.
   */
  readonly reload$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.DonationSaved, Giving.DonationRefused),
      filter(action => action.type === Giving.DonationSaved.type || isEditNotAllowed(action.payload.error)),
      mergeMap(() => {
        // Repeats only what has been shown. With shownYear 2024 and no shown history, this gives
        // two actions: the first page of campaigns and the donations of 2024.
        const { shownYear, shownHistory } = this.state();
        return [
          Giving.LoadCampaigns({ page: 1 }),
          ...(shownYear ? [Giving.LoadDonationYear({ year: shownYear })] : []),
          ...(shownHistory ? [Giving.LoadCampaignHistory(shownHistory)] : []),
        ];
      }),
    ),
  );

  /**
   * Turns the outcome of a write into actions. Success gives DonationSaved, which starts reload$,
   * and a notice with the given text. Failure gives DonationRefused with the error, from which
   * reload$ decides whether the shown data is outdated.
   */
  private save(write: Action, request: Observable<unknown>, translationKey: string) {
    return this.settle(
      request,
      () => [Giving.DonationSaved({ write }), savedNotice(translationKey)],
      error => Giving.DonationRefused({ write, error }),
    );
  }
}
