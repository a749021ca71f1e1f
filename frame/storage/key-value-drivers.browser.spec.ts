/*
 * Runs in a real browser, where the window has no SQLite plug-in and `openTextStore` therefore
 * chooses IndexedDB. Opening the store a second time plays the part of the next page.
 */
import { openTextStore } from './key-value-drivers';

test('values in IndexedDB are there for the next page', async () => {
  const store = await openTextStore(window);
  await store.set('logs', 'Zoë, 李, 🙂');
  await store.set('flag', 'false');
  await store.remove('flag');

  const next = await openTextStore(window);
  expect(await next.get('logs')).toBe('Zoë, 李, 🙂');
  expect(await next.get('flag')).toBeNull();
  expect(await next.keys()).toEqual(['logs']);
  // Proves that the values didn't end up in the last fallback.
  expect(localStorage).toHaveLength(0);
});

test('a value isn’t reported as stored if its transaction fails, as on a full device', async () => {
  const store = await openTextStore(window);
  await store.set('logs', 'old');
  const put = IDBObjectStore.prototype.put;
  // The request succeeds and its transaction is aborted right afterwards. A `set` that waited only
  // for the request would report "stored".
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, ...args) {
    const request = put.apply(this, args);
    request.addEventListener('success', () => this.transaction.abort());
    return request;
  });
  onTestFinished(() => full.mockRestore());

  const outcome = await store.set('logs', 'new').then(
    () => 'stored',
    () => 'refused',
  );
  expect(outcome).toBe('refused');
  expect(await store.get('logs')).toBe('old');
});
