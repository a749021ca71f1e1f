import { settleAll } from './settle-all';

const later = <Value>(value: Value, turns: number): Promise<Value> =>
  turns ? Promise.resolve().then(() => later(value, turns - 1)) : Promise.resolve(value);

test('rejects with all errors, in the order of the list, once the last promise has settled', async () => {
  let isLastSettled = false;
  const last = later('d', 20).then(reason => {
    isLastSettled = true;
    throw reason;
  });
  await expect(settleAll([later('a', 9), Promise.reject('b'), later('c', 1), last])).rejects.toEqual(['b', 'd']);
  expect(isLastSettled).toBe(true);
});

test('without an error, resolves with the outcomes in the order of the list', async () => {
  expect(await settleAll([later('a', 9), later('b', 1)])).toEqual([
    { status: 'fulfilled', value: 'a' },
    { status: 'fulfilled', value: 'b' },
  ]);
  expect(await settleAll([])).toEqual([]);
});
