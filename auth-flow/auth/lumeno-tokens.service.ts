import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LumenoStorageKey, currentTenant$, type AuthTokens } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { LumenoCommonHelperService } from '@shell/common/client';
import {
  catchError,
  defer,
  distinctUntilChanged,
  filter,
  finalize,
  firstValueFrom,
  map,
  of,
  startWith,
  switchMap,
  type Observable,
} from 'rxjs';

/** User data that names the web view which is renewing the tokens. */
const TURN_KEY = 'tov.auth.refreshTurn';
/** User data with the time at which a page last asked the drawer's handler for new tokens. */
const WANTED_KEY = 'tov.auth.refreshWanted';
/** A web view that has not extended its turn by then has gone. In milliseconds, like the others. */
const TURN_LENGTH = 20_000;
const EXTEND_TURN_EVERY = 5000;
/** A handler that has not begun by then is not running. */
const HANDLER_HEAD_START = 1000;
/** Longer than the shell needs to store a value and to tell it. */
const SETTLING_TIME = 100;
const NEXT_LOOK = 250;

interface Turn {
  by: string;
  until: number;
}

/** The token record that the shell keeps for all web views. Only for pages inside the shell. */
@Injectable({ providedIn: 'root' })
export class LumenoTokensService {
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);

  /** Companies of the AuthN service have a record of their own. After a company was cleared its key still counts. */
  private readonly key$ = inject(currentTenant$).pipe(
    filter(Boolean),
    map(tenant => (tenant.authN ? LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS : LumenoStorageKey.TOV_AUTH_TOKENS)),
    startWith(LumenoStorageKey.TOV_AUTH_TOKENS),
    distinctUntilChanged(),
  );
  /** The user-data key of the current record. */
  readonly key = toSignal(this.key$, { requireSync: true });

  read(): Observable<Partial<AuthTokens> | null> {
    return this.lumenoCommonHelperService.getUserData(this.key());
  }

  /** The record of a user of the AuthN service, as long as the company is not known; null when it cannot be had. */
  readAuthN(): Observable<Partial<AuthTokens> | null> {
    return this.lumenoCommonHelperService
      .getUserData<Partial<AuthTokens>>(LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS)
      .pipe(catchError(() => of(null)));
  }

  /** The current record, and each new one. */
  watch(): Observable<Partial<AuthTokens> | null> {
    return this.key$.pipe(switchMap(key => this.lumenoCommonHelperService.watchUserData<Partial<AuthTokens>>(key)));
  }

  write(value: AuthTokens): void {
    this.lumenoCommonHelperService.setUserData({ key: this.key(), value });
  }

  /**
   * Work that one web view at a time may do. A refresh token counts once, and its second use ends the session: after a
   * pause of the phone all web views find at the same moment that their access token has run out.
   */
  inTurn<Result>(work: () => Observable<Result>): Observable<Result> {
    return defer(() => this.takeTurn()).pipe(
      switchMap(by => {
        const extending = setInterval(() => this.claimTurn(by), EXTEND_TURN_EVERY);
        return work().pipe(
          finalize(() => {
            clearInterval(extending);
            this.lumenoCommonHelperService.setUserData({ key: TURN_KEY, value: null });
          }),
        );
      }),
    );
  }

  /** Resolves when the handler has begun, when the access token has been replaced, or when the handler stays silent. */
  async askHandlerToRenew(accessToken: string | null | undefined): Promise<void> {
    this.lumenoCommonHelperService.setUserData({ key: WANTED_KEY, value: Date.now() });
    for (let waited = 0; waited < HANDLER_HEAD_START; waited += NEXT_LOOK) {
      await wait(NEXT_LOOK);
      const turn = await this.currentTurn();
      if (turn && isUnderWay(turn)) return;
      const stored = await firstValueFrom(this.read()).catch(() => null);
      if (stored?.accessToken?.value !== accessToken) return;
    }
  }

  /** For the handler: a page wants new tokens. A wish that is left from the app's last run does not count. */
  onRenewalWanted(): Observable<unknown> {
    return this.lumenoCommonHelperService.watchUserData<number>(WANTED_KEY).pipe(
      distinctUntilChanged(),
      filter(time => time !== null && Math.abs(Date.now() - time) < HANDLER_HEAD_START),
    );
  }

  private claimTurn(by: string): void {
    const value: Turn = { by, until: Date.now() + TURN_LENGTH };
    this.lumenoCommonHelperService.setUserData({ key: TURN_KEY, value });
  }

  private async takeTurn(): Promise<string> {
    const by = randomUuid();
    for (;;) {
      const turn = await this.currentTurn();
      if (turn && isUnderWay(turn)) {
        await wait(NEXT_LOOK);
        continue;
      }
      this.claimTurn(by);
      // Others may have found the place free, too: the last to write has it.
      await wait(SETTLING_TIME);
      const holder = await this.currentTurn();
      if (!holder || holder.by === by) return by;
    }
  }

  private currentTurn(): Promise<Turn | null> {
    return firstValueFrom(this.lumenoCommonHelperService.getUserData<Turn>(TURN_KEY).pipe(catchError(() => of(null))));
  }
}

/** A turn that ends later than any can was begun before the clock was put back. */
function isUnderWay({ until }: Turn): boolean {
  const timeLeft = until - Date.now();
  return timeLeft > 0 && timeLeft <= TURN_LENGTH;
}

const wait = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds));
