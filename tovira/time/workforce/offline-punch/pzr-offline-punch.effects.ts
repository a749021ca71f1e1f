/*
 * Takes an offline punch from the form to the server. A loaded person leads to a read of the
 * plug-in's unsynced punches and, if that person may punch offline, to loading the modal's code
 * early. A new punch passes the write queue and the location check before the plug-in saves it;
 * the success reloads the unsynced list, and a change of its last punch time triggers an upload if
 * there is a network. A successful upload refreshes the person and the list, while a failed one
 * raises a count in the store that starts a timer for the next try.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, ShowToastLocalized, ToastType } from '@frame/contracts';
import { Writes } from '@frame/http/writes';
import { TranslationService } from '@frame/language';
import { navigatedToPage } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { ModalController, loadOverlays } from '@frame/ui/overlays';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { defineLaterElements } from '@tovira/core/start/later-elements';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { PlaDateTimePipe } from '@tovira/ui/formats/time.pipes';
import {
  EMPTY,
  Subject,
  distinctUntilChanged,
  catchError,
  combineLatest,
  concatMap,
  defer,
  exhaustMap,
  filter,
  first,
  from,
  fromEvent,
  map,
  merge,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { PresentSoftPermissionAsk, selectIsEnrollmentModalOpen } from '../../geolocation/geolocation.slice';
import { GeolocationService } from '../../geolocation/geolocation.service';
import { dangerToast, successToast } from '../../pages/notices';
import { PzrConnectionService } from '../frame/pzr-connection.service';
import type { PzrOfflinePerson } from '../library/records';
import { choicesOf } from '../library/save-punches';
import { PzrPluginService } from '../pzr-plugin.service';
import { OfflinePersonService } from './offline-person.service';
import * as Punch from './offline-punch.slice';
import { isAppOffline$ } from './offline-punch.service';

/** The delay in ms after the first, second, … failed upload. The last one applies to all further failures. */
const RETRY_DELAYS = [5000, 15_000, 60_000, 300_000];

/**
 * Shared by the early load and by `presentModal`. A module that has been loaded once is reused, so
 * the later call needs no network.
 */
const loadModal = () => import('./offline-punch-providers');

/**
 * Loads everything that the form and its list of transfers need. An element's code loads when the first one is created.
 */
async function prepareModal(): Promise<void> {
  await Promise.all([loadModal(), loadOverlays(), defineLaterElements()]);
  const fields = document.createElement('div');
  fields.hidden = true;
  fields.innerHTML = `
    <zuv-input-container>
      <zuv-label></zuv-label><zuv-select><zuv-select-option></zuv-select-option></zuv-select>
    </zuv-input-container>
    <zuv-checkbox></zuv-checkbox>
    <zuv-dialog></zuv-dialog>
    <zuv-backdrop></zuv-backdrop>
    <zuv-menu-container></zuv-menu-container>
    <zuv-select-item></zuv-select-item>
    <zuv-icon name="checkmark"></zuv-icon>`;
  // A custom element starts its work when it is connected to the document, so the container has to
  // be attached. It is hidden, so users don't see it.
  document.body.append(fields);
  // This picks nested elements too, and `componentOnReady` is called on each of them. The markup
  // above may therefore only contain elements that have this method, not a plain div.
  const elements = Array.from(fields.querySelectorAll<HTMLZuvLabelElement>('*'));
  await Promise.all(elements.map(element => element.componentOnReady()));
  fields.remove();
}

@Injectable()
export class PzrOfflinePunchEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly auth = inject(AuthDataService);
  private readonly connection = inject(PzrConnectionService);
  private readonly plugin = inject(PzrPluginService);
  private readonly people = inject(OfflinePersonService);
  private readonly geolocation = inject(GeolocationService);
  private readonly modals = inject(ModalController);
  private readonly dialog = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly moments = inject(PlaDateTimePipe);
  private readonly logger = inject(LoggerService);
  private readonly writes = inject(Writes);
  private readonly queueWrites = injectWriteQueue();
  /**
   * Without a provider the app counts as online, so uploads aren't held back.
   */
  private readonly isAppOffline$ = inject(isAppOffline$, { optional: true }) ?? of(false);
  /**
   * These are signals so that code in the middle of a stream can read the value of that moment,
   * such as whether the modal is still open when a save fails.
   */
  private readonly person = this.store.selectSignal(Punch.selectOfflinePerson);
  private readonly unsynced = this.store.selectSignal(Punch.selectUnsyncedPunches);
  private readonly isModalOpen = this.store.selectSignal(Punch.selectIsOfflinePunchModalOpen);
  private readonly failedUploads = this.store.selectSignal(Punch.selectFailedUploads);
  private readonly modalOpened$ = this.actions.pipe(ofType(Punch.OfflinePunchModalOpened));
  private readonly uploaded$ = this.actions.pipe(ofType(Punch.UploadOfflinePunchesSuccess));
  /**
   * Used inside the inner streams, so that a late answer for a user who has left doesn't reach the
   * store. The effects themselves go on and serve the next user.
   */
  private readonly signedOut$ = this.auth.onLogoutOrTenantCleared();
  /** Actions to dispatch in the middle of a punch or an upload. */
  private readonly announced$ = new Subject<Action>();

  /**
   * `createEffect` calls its function during construction, so the fields that an effect reads at
   * once must stay declared above it.
   */
  readonly announce$ = createEffect(() => this.announced$.asObservable());

  readonly restorePerson$ = createEffect(() =>
    merge(this.auth.getIsLoggedIn().pipe(filter(Boolean)), this.modalOpened$).pipe(
      switchMap(() => this.loaded(this.people.restore())),
    ),
  );

  /**
   * Runs at once, because a page may have connected before, and after each upload, which changes the last punch. The
   * product's own pages don't say when users punch there, so it also runs when users go home or leave the app.
   */
  readonly refreshPerson$ = createEffect(() =>
    merge(
      of(null),
      this.connection.connected$,
      this.uploaded$,
      this.actions.pipe(navigatedToPage('HomePage')),
      fromEvent(document, 'pause'),
    ).pipe(switchMap(() => this.loaded(this.connection.connect().then(connection => this.people.refresh(connection))))),
  );

  /**
   * Reads the whole list again after each event that may change it, and drops an older answer that
   * is still on its way. The plug-in answers per server: two servers with 2 and 1 punches give one
   * list of 3. If the read fails, nothing is dispatched and the list in the store stays as it was.
   */
  readonly loadUnsyncedPunches$ = createEffect(() =>
    this.actions.pipe(
      ofType(Punch.OfflinePersonLoaded, Punch.CreateOfflinePunchSuccess, Punch.UploadOfflinePunchesSuccess),
      switchMap(() =>
        from(this.plugin.getOfflinePunches()).pipe(
          catchError(() => EMPTY),
          takeUntil(this.signedOut$),
        ),
      ),
      map(servers => servers.flatMap(({ punches }) => punches)),
      map(punches => punches.map(punch => ({ punchTime: punch.punchTime, transfer: choicesOf(punch).transferString }))),
      map(punches => Punch.UnsyncedPunchesLoaded({ punches })),
    ),
  );

  /** Users need the modal when there is no network, and its code couldn't be loaded then. */
  readonly loadModalAhead$ = createEffect(
    () =>
      this.store.select(Punch.selectCanPunchOffline).pipe(
        filter(Boolean),
        switchMap(() => prepareModal().catch(() => undefined)),
      ),
    { dispatch: false },
  );

  /**
   * `presentModal` settles only after the modal has closed, so `exhaustMap` ignores further
   * requests while one is open. The dismissal is dispatched after a failure too. If the form has
   * already dispatched it, the second one changes nothing, because the reducer just sets the flag
   * to false.
   */
  readonly presentModal$ = createEffect(() =>
    this.actions.pipe(
      ofType(Punch.PresentOfflinePunchModal),
      exhaustMap(() =>
        this.presentModal().catch((error: unknown) => {
          this.logger.error('PzrOfflinePunchEffects: no modal', { error });
          this.announced$.next(dangerToast());
        }),
      ),
      map(() => Punch.OfflinePunchModalDismissed()),
    ),
  );

  /**
   * `defer` reads the person when the queued work is subscribed to, not when it is built. It also
   * turns an exception, such as the one for a missing person, into an error of the stream, so it
   * ends as a failed punch and the effect lives on. Both outcomes carry `write`, which the form
   * needs to recognise its own punch.
   */
  readonly createPunch$ = createEffect(() =>
    this.actions.pipe(
      ofType(Punch.CreateOfflinePunch),
      this.queueWrites(write =>
        defer(() => this.checkGeolocation(this.person()!)).pipe(
          switchMap(({ offlineData: { mustShareLocation, localAuthType } }) =>
            this.plugin.createOfflinePunch(
              write.payload.cancelDeduct,
              write.payload.transfer,
              mustShareLocation,
              localAuthType,
            ),
          ),
          mergeMap(() => [Punch.CreateOfflinePunchSuccess({ write }), successToast('mobile.time.offlinePunch.saved')]),
          catchError(() => [
            Punch.CreateOfflinePunchFail({ write }),
            // The form would say so, but the user may have closed it.
            ...(this.isModalOpen() ? [] : [dangerToast(null, 'mobile.time.offlinePunch.createError')]),
          ]),
        ),
      ),
    ),
  );

  /** Uploads when a punch is added, when the network is back, and some time after a failure. */
  readonly upload$ = createEffect(() => {
    // Reduces the list to the time of its last punch, or 0 without punches. Times of 1000 and 2000
    // give 2000, and reading the same list again gives 2000 once more, which is dropped, so a mere
    // reload starts no upload.
    const newPunch$ = this.store.select(Punch.selectUnsyncedPunches).pipe(
      map(punches => punches?.at(-1)?.punchTime ?? 0),
      distinctUntilChanged(),
    );
    // One failure reads index 0 and waits 5 seconds, and four failures wait 300 seconds. A fifth
    // reads index 4, which doesn't exist, so the last entry applies. A success sets the count to
    // 0, and `switchMap` then cancels a timer that is still running.
    const retry$ = this.store
      .select(Punch.selectFailedUploads)
      .pipe(switchMap(failures => (failures ? timer(RETRY_DELAYS[failures - 1] ?? RETRY_DELAYS.at(-1)!) : EMPTY)));
    // Needs a first value from both sides; `newPunch$` supplies one at once, even if it is 0.
    // `concatMap` keeps two uploads from running at the same time. The list is read when a
    // trigger's turn comes, but `isOffline` is the value from when the trigger was emitted.
    return combineLatest([this.isAppOffline$, merge(newPunch$, retry$)]).pipe(
      concatMap(([isOffline]) => (isOffline || !this.unsynced() ? EMPTY : this.upload())),
    );
  });

  /** @param partial the server has refused some of the punches, but hasn't said which */
  showPunchesUploadedMessage(partial: boolean): void {
    this.logger.debug(`PzrOfflinePunchEffects: Synced Offline Punches! Partial: ${partial}. Notifying User.`);
    if (partial) {
      // Lists all the punches that were waiting. The list is still the one from before the upload,
      // because the success action that makes it load again is dispatched only after this method
      // has run.
      const punches = this.unsynced()
        ?.map(({ punchTime }) => this.moments.transform(punchTime))
        .join('; ');
      return this.dialog.show(this.translation.instant('mobile.time.offlinePunch.partialSubmitError', { punches }));
    }
    this.announced$.next(
      ShowToastLocalized({
        id: 'OfflinePunchesUploaded',
        translationKey: 'mobile.time.offlinePunch.punchesUploaded',
        type: ToastType.Success,
      }),
    );
  }

  /** Emits the person once the punch may go ahead, even if they refused to share their location. */
  checkGeolocation(person: PzrOfflinePerson): Observable<PzrOfflinePerson> {
    // A missing flag skips the check just as false does.
    if (person.offlineData.mustShareLocation !== true) return of(person);
    return from(this.geolocation.hasPermission()).pipe(
      switchMap(isGranted => {
        if (isGranted) return of(person);
        this.logger.info(
          `PzrOfflinePunchEffects: PersonId: '${person.personId}' requires native geolocation permission.`,
        );
        this.announced$.next(PresentSoftPermissionAsk({ forFeatureToken: 'mobile.punch.keyword.punch' }));
        // The wait of one turn lets the request above open the enrollment modal in the store.
        // Without it, the first value could still be false and the punch would go ahead before the
        // user has answered. Once the modal is closed, the person is emitted without asking for
        // the permission again.
        return timer(0).pipe(
          switchMap(() => this.store.select(selectIsEnrollmentModalOpen)),
          first(isOpen => !isOpen),
          map(() => person),
        );
      }),
    );
  }

  /**
   * Null and failures emit nothing, so they don't replace a person that is already in the store.
   * Errors are caught in here, so the effect that calls this keeps running.
   */
  private loaded(person: Promise<PzrOfflinePerson | null>) {
    return from(person).pipe(
      filter(Boolean),
      map(person => Punch.OfflinePersonLoaded({ person })),
      catchError(() => EMPTY),
      takeUntil(this.signedOut$),
    );
  }

  private upload() {
    return from(this.connection.connect()).pipe(
      switchMap(() => this.plugin.uploadOfflinePunches()),
      tap(({ partialResult, count }) => {
        // Nothing was uploaded, so open pages needn't reload and there is nothing to tell the
        // user. The success action still follows and resets the count of failures.
        if (!count) return;
        // The open clock or timesheet doesn't show these punches yet.
        this.writes.reload();
        this.showPunchesUploadedMessage(partialResult);
      }),
      map(() => Punch.UploadOfflinePunchesSuccess()),
      catchError(() => {
        // Called before the failure action is emitted, since that action schedules the next try,
        // which connects again.
        void this.connection.expire();
        // Reads the count before this failure is added to it. The first failure sees 0 and shows a
        // toast; the second sees 1 and stays silent, so retries don't repeat the message.
        const notice = this.failedUploads() ? [] : [dangerToast(null, 'mobile.time.offlinePunch.uploadError')];
        return [Punch.UploadOfflinePunchesFail(), ...notice];
      }),
      takeUntil(this.signedOut$),
    );
  }

  private async presentModal(): Promise<void> {
    const { offlinePunchProviders } = await loadModal();
    const modal = await this.modals.create({
      component: offlinePunchProviders.PZR.modalComponent,
      cssClass: 'tmb-form',
    });
    // Asked for before the modal is presented, so that a very early dismissal isn't missed.
    const dismissed = modal.onDidDismiss();
    await modal.present();
    await dismissed;
  }
}
