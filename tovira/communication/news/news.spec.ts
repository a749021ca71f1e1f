/*
 * Checks against a fake server that content box requests run side by side, so opening a second box
 * does not cancel the first.
 */
import { importProvidersFrom } from '@angular/core';
import { startApp, type ReceivedRequest } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { NewsPath } from './news-api';
import { NewsInformationFeatureModule } from './news-information-feature.module';
import { NewsInformationService } from './news-information.service';

test('a slow content box is still loaded after the user has opened another', async () => {
  const app = await startApp({ providers: [importProvidersFrom(NewsInformationFeatureModule)] });
  const news = app.get(NewsInformationService);
  const titleOf = async (id: string) => (await firstValueFrom(news.contentBoxById(id)))?.title;
  let release!: () => void;
  const isReleased = new Promise<void>(resolve => (release = resolve));
  app.server.on('GET', NewsPath.contentBox, async ({ params: { contentBoxId: id } }: ReceivedRequest) => {
    // Holds back one answer until the test lets it go, which fixes the order of the answers
    // without timers.
    if (id === 'slow') await isReleased;
    return { contentBox: { id, title: `Box ${id}` }, items: [], hasMore: false };
  });

  // Both requests start before either is awaited. The quick box must be complete while the slow
  // one hangs.
  for (const id of ['slow', 'quick']) news.loadContentBox(id);
  await vi.waitFor(async () => expect(await titleOf('quick')).toBe('Box quick'));
  release();
  await vi.waitFor(async () => expect(await titleOf('slow')).toBe('Box slow'));
});
