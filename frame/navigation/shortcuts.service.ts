import { Injectable, InjectionToken, inject } from '@angular/core';
import { LoggerService, appSenderName, pageWindow } from '@frame/contracts';
import { DataKeys, LumenoCommon, b64EncodeAnyJSON } from '@shell/common';
import { filter, firstValueFrom, map, type Observable } from 'rxjs';

/** A quick link, which is a tile of the home page; its id is that of the page which it opens. */
interface LinkWithId {
  id: string;
}

/** The quick links that the user can choose from. */
export const availableQuicklinks$ = new InjectionToken<Observable<LinkWithId[]>>('availableQuicklinks$');
/** Whether a quick link is a shortcut in the shell. */
export const isLumenoShortcut = new InjectionToken<(quicklinkId: string) => boolean>('isLumenoShortcut');

/** The main product's shortcuts, which all web views of the shell share. */
@Injectable({ providedIn: 'root' })
export class ShortcutsService {
  private readonly page = inject(pageWindow);
  private readonly logger = inject(LoggerService);
  private readonly senderName = inject(appSenderName);
  private readonly availableQuicklinks$ = inject(availableQuicklinks$);
  private readonly isLumenoShortcut = inject(isLumenoShortcut);

  /** The quick links that are shortcuts in the shell. @public */
  getTovShorcuts(): Promise<LinkWithId[]> {
    return firstValueFrom(
      this.availableQuicklinks$.pipe(map(links => links.filter(({ id }) => this.isLumenoShortcut(id)))),
    );
  }

  /** Waits for the shortcut with this id. Undefined if the stream of available links completes without it. @public */
  getTovShortcutById(id: string): Promise<LinkWithId | undefined> {
    return firstValueFrom(
      this.availableQuicklinks$.pipe(
        map(links => links.find(link => link.id === id && this.isLumenoShortcut(link.id))),
        filter(link => link !== undefined),
      ),
      { defaultValue: undefined },
    );
  }

  upsertUserData(values: unknown[]): void {
    const value = b64EncodeAnyJSON({ loadedOn: Date.now(), values });
    LumenoCommon.DATA.setUserData(this.page, this.senderName, { key: DataKeys.TOV.shortcuts, value }).catch(
      (failure: unknown) => {
        const reason = failureText(failure);
        this.logger.error(`error in setUserData ${reason}`);
        LumenoCommon.UI.fatalError(this.page, this.senderName, `fatal error set tov shortcuts ${reason}`).catch(
          () => undefined,
        );
      },
    );
  }
}

/** The shell library rejects with plain objects. */
const failureText = (failure: unknown) => (failure instanceof Error ? failure.message : JSON.stringify(failure));
