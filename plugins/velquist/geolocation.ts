import { askPlugin } from '../call-plugin';

/** Like the error of the web view's own geolocation functions. */
export class PositionError {
  readonly PERMISSION_DENIED = 1;
  readonly POSITION_UNAVAILABLE = 2;
  readonly TIMEOUT = 3;

  constructor(
    readonly code: number | null = null,
    readonly message = '',
  ) {}
}

type Deliver = (position: GeolocationPosition) => void;
type Refuse = (error: PositionError | GeolocationPositionError) => void;

interface Watch {
  /** The web view's own id, known once the user has given permission. */
  nativeId?: number;
  ended: boolean;
}

const ILLEGAL_ACCESS = 'Illegal Access';
const POSITION_UNAVAILABLE = 2;
const PERMISSION_DENIED = 1;

async function ask<Answer>(action: string): Promise<Answer> {
  try {
    return await askPlugin<Answer>('Geolocation', action, []);
  } catch {
    throw new PositionError(PERMISSION_DENIED, ILLEGAL_ACCESS);
  }
}

const checkPermission = () => ask('getPermission');

async function refuseMockedPosition(): Promise<void> {
  if (await ask<boolean>('isAnyLocationProviderMocked')) throw new PositionError(POSITION_UNAVAILABLE);
}

/** Replaces the web view's geolocation on Android. Gives no position while another app on the phone fakes it. */
export class TrustedGeolocation {
  private readonly watches = new Map<string, Watch>();

  constructor(private readonly native: Pick<Geolocation, 'getCurrentPosition' | 'watchPosition' | 'clearWatch'>) {}

  getCurrentPosition = (success: Deliver, failure?: Refuse | null, options?: PositionOptions): void => {
    const refuse: Refuse = error => failure?.(error);
    const check: Deliver = position => void refuseMockedPosition().then(() => success(position), refuse);
    checkPermission().then(() => this.native.getCurrentPosition(check, refuse, options), refuse);
  };

  /** Returns an id of its own, because the web view's id is only known after the user has answered. */
  watchPosition = (success: Deliver, failure?: Refuse | null, options?: PositionOptions): string => {
    const id = crypto.randomUUID();
    const watch: Watch = { ended: false };
    this.watches.set(id, watch);
    const refuse: Refuse = error => failure?.(error);
    const check: Deliver = position =>
      void refuseMockedPosition().then(
        () => {
          if (!watch.ended) success(position);
        },
        (error: PositionError) => {
          if (watch.ended) return;
          this.end(id);
          refuse(error);
        },
      );
    checkPermission().then(
      () => {
        if (!watch.ended) watch.nativeId = this.native.watchPosition(check, refuse, options);
      },
      (error: PositionError) => {
        this.end(id);
        refuse(error);
      },
    );
    return id;
  };

  clearWatch = (id: string): void => {
    const watch = this.watches.get(id);
    if (watch) watch.ended = true;
    const end = () => this.end(id);
    checkPermission().then(end, end);
  };

  private end(id: string): void {
    const watch = this.watches.get(id);
    if (!watch) return;
    watch.ended = true;
    this.watches.delete(id);
    if (watch.nativeId !== undefined) this.native.clearWatch(watch.nativeId);
  }
}
