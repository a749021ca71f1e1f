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

/** User-data key: which web view is renewing the tokens. */
const TURN_KEY = 'tov.auth.refreshTurn';
/** User-data key: when a page last asked the drawer's handler for new tokens. */
const WANTED_KEY = 'tov.auth.refreshWanted';
/** If a web view hasn't extended its turn within this time, it was closed. In milliseconds, like the others. */
const TURN_LENGTH = 20_000;
const EXTEND_TURN_EVERY = 5000;
/** If the handler hasn't begun within this time, it isn't running. */
const HANDLER_HEAD_START = 1000;
/** Longer than the shell needs to store a value and to return it. */
const SETTLING_TIME = 100;
const NEXT_LOOK = 250;

interface Turn {
  by: string;
  until: number;
}

/** The tokens that the shell stores for all web views. Only for pages inside the shell. */
@Injectable({ providedIn: 'root' })
export class LumenoTokensService {
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);

  /** Companies with the AuthN service have another key. After a company has been cleared, its key is still used. */
  private readonly key$ = inject(currentTenant$).pipe(
    filter(Boolean),
    map(tenant => (tenant.authN ? LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS : LumenoStorageKey.TOV_AUTH_TOKENS)),
    startWith(LumenoStorageKey.TOV_AUTH_TOKENS),
    distinctUntilChanged(),
  );
  /** The user-data key of the tokens. */
  readonly key = toSignal(this.key$, { requireSync: true });

  read(): Observable<Partial<AuthTokens> | null> {
    return this.lumenoCommonHelperService.getUserData(this.key());
  }

  /** The tokens of an AuthN user, for use before the company is known. Null if there are none or the shell fails. */
  readAuthN(): Observable<Partial<AuthTokens> | null> {
    return this.lumenoCommonHelperService
      .getUserData<Partial<AuthTokens>>(LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS)
      .pipe(catchError(() => of(null)));
  }

  /** The stored tokens, and every change. */
  watch(): Observable<Partial<AuthTokens> | null> {
    return this.key$.pipe(switchMap(key => this.lumenoCommonHelperService.watchUserData<Partial<AuthTokens>>(key)));
  }

  write(value: AuthTokens): void {
    this.lumenoCommonHelperService.setUserData({ key: this.key(), value });
  }

  /**
   * Runs work that only one web view at a time may do. After the phone was asleep, all web views find an expired access
   * token at the same moment, but a refresh token can be used only once: a second use would end the session.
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

  /** Resolves when the handler has begun or the access token has been replaced, but waits no longer than a second. */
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

  /** For the handler: emits when a page wants new tokens. Ignores requests from before the app was started. */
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
      // Other web views may claim the turn at the same moment. The last one to write gets it.
      await wait(SETTLING_TIME);
      const holder = await this.currentTurn();
      if (!holder || holder.by === by) return by;
    }
  }

  private currentTurn(): Promise<Turn | null> {
    return firstValueFrom(this.lumenoCommonHelperService.getUserData<Turn>(TURN_KEY).pipe(catchError(() => of(null))));
  }
}

/** A turn that ends too far in the future is from before the clock was set back, and is over. */
function isUnderWay({ until }: Turn): boolean {
  const timeLeft = until - Date.now();
  return timeLeft > 0 && timeLeft <= TURN_LENGTH;
}

const wait = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds));
