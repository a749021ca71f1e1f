import { TestBed } from '@angular/core/testing';
import { startApp } from '@tovira/testing';
import { catchError, defer, lastValueFrom, of, throwError } from 'rxjs';
import { SecondTries } from './second-tries';

const LOST = 'The connection was reset.';

interface Position {
  id: string;
  title: string;
}

async function setup() {
  await startApp();
  const tries = TestBed.runInInjectionContext(() => new SecondTries<Position[]>());
  const positions = [{ id: 'old', title: 'Baker' }];
  let reads = 0;
  const list$ = defer(() => {
    reads++;
    return of([...positions]);
  });
  const save = (outcome: 'answered' | 'lost after' | 'lost before', title = 'Baker', file?: File) => {
    const make$ = defer(() => {
      if (outcome !== 'lost before') positions.push({ id: `new ${positions.length}`, title });
      return outcome === 'answered' ? of(positions.at(-1)!) : throwError(() => LOST);
    });
    const made$ = tries.make({ title, file }, make$, list => list.filter(one => one.title === title));
    return lastValueFrom(made$.pipe(catchError((error: unknown) => of(error))));
  };
  return { open: () => tries.begin(list$), save, tries, reads: () => reads };
}

test('a retry doesn’t create a record that the lost request has created, but equal records can still be created on purpose', async () => {
  const { open, save } = await setup();
  open();
  expect(await save('lost before')).toBe(LOST);
  expect(await save('lost after')).toBe(LOST);
  expect(await save('answered')).toMatchObject({ id: 'new 1' });
  open();
  expect(await save('answered')).toMatchObject({ id: 'new 2' });
});

test('after a lost response, a changed form is sent, and its first input is still remembered', async () => {
  const { open, save } = await setup();
  open();
  expect(await save('lost after')).toBe(LOST);
  expect(await save('lost after', 'Head baker')).toBe(LOST);
  expect(await save('answered')).toMatchObject({ id: 'new 1' });
  expect(await save('answered', 'Head baker')).toMatchObject({ id: 'new 2' });
});

test('a different file counts as different input', async () => {
  const { open, save } = await setup();
  open();
  expect(await save('lost after', 'Baker', new File(['a'], 'cv.pdf'))).toBe(LOST);
  expect(await save('answered', 'Baker', new File(['b'], 'letter.pdf'))).toMatchObject({ id: 'new 2' });
});

test('a record that another form has created meanwhile is not taken for the lost one', async () => {
  const { open, save } = await setup();
  open();
  const [cv, letter] = [new File(['a'], 'cv.pdf'), new File(['b'], 'letter.pdf')];
  expect(await save('lost before', 'Baker', cv)).toBe(LOST);
  expect(await save('answered', 'Baker', letter)).toMatchObject({ id: 'new 1' });
  expect(await save('answered', 'Baker', cv)).toMatchObject({ id: 'new 2' });
});

test('the first attempt waits only for the list requested when the form opened, and is sent even if that fails', async () => {
  const { open, save, tries, reads } = await setup();
  open();
  expect(reads()).toBe(1);
  await save('answered');
  expect(reads()).toBe(1);
  tries.begin(throwError(() => LOST));
  expect(await save('answered')).toMatchObject({ id: 'new 2' });
});
