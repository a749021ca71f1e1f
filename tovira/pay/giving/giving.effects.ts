import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject, type Type } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { toProblemDetail } from '@frame/http';
import { navigatedToPage } from '@frame/navigation';
import { ModalController } from '@frame/ui/overlays';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectSettle } from '@tovira/core/people';
import {
  EMPTY,
  catchError,
  exhaustMap,
  forkJoin,
  from,
  map,
  mergeMap,
  of,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { refusalNotices, savedNotice } from '../shared/change-notices';
import { EDIT_NOT_ALLOWED } from './giving-api';
import * as Giving from './giving.actions';
import { givingFeature } from './giving.feature';
import { GivingService } from './giving.service';

/** The type is an address on a domain that differs between installations: only its path counts. */
function isEditNotAllowed(error: unknown): boolean {
  const type = error instanceof HttpErrorResponse ? toProblemDetail(error)?.type : undefined;
  return type?.replace(/^https?:\/\/[^/]+/i, '') === EDIT_NOT_ALLOWED;
}

const dangerNotice = (translationKey: string) =>
  ShowToastLocalized({ id: translationKey, type: ToastType.Danger, translationKey });

@Injectable()
export class GivingEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(GivingService);
  private readonly modals = inject(ModalController);
  private readonly settle = injectSettle();
  private readonly state = inject(Store).selectSignal(givingFeature.selectGivingState);
  private form?: HTMLIonModalElement;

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

  readonly openForm$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.OpenDonateModal, Giving.OpenEditDonationModal),
      exhaustMap(action =>
        from(
          action.type === Giving.OpenDonateModal.type
            ? this.present(
                import('./donate/donate-form.component').then(file => file.DonateFormComponent),
                action.payload,
              )
            : this.present(
                import('./donate/edit-donation-modal.component').then(file => file.EditDonationModalComponent),
                { donation: action.donation },
              ),
        ).pipe(
          mergeMap(() => EMPTY),
          catchError(() => of(dangerNotice('mobile.common.communicationHiccup'))),
        ),
      ),
    ),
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

  readonly closeFormAndReload$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.DonationSaved, Giving.DonationNotEditable),
      tap(() => void this.form?.dismiss()),
      mergeMap(action => {
        const { shownYear, shownHistory } = this.state();
        return [
          action.type === Giving.DonationSaved.type
            ? savedNotice(action.translationKey)
            : dangerNotice('mobile.giving.editDonationNotAllowed'),
          Giving.LoadCampaigns({ page: 1 }),
          ...(shownYear ? [Giving.LoadDonationYear({ year: shownYear })] : []),
          ...(shownHistory ? [Giving.LoadCampaignHistory(shownHistory)] : []),
        ];
      }),
    ),
  );

  readonly tellRefusal$ = createEffect(() =>
    this.actions.pipe(
      ofType(Giving.DonationRefused),
      mergeMap(({ error }) => refusalNotices(error)),
    ),
  );

  private save(request: Observable<unknown>, translationKey: string) {
    return this.settle(
      request,
      () => Giving.DonationSaved({ translationKey }),
      error => (isEditNotAllowed(error) ? Giving.DonationNotEditable() : Giving.DonationRefused({ error })),
    );
  }

  private async present(component: Promise<Type<unknown>>, componentProps: Record<string, unknown>): Promise<void> {
    this.form = await this.modals.create({ component: await component, componentProps, backdropDismiss: false });
    await this.form.present();
  }
}
