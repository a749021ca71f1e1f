/*
 * Tests the initials and the avatar: when it loads a picture, which one it shows, and how it picks
 * its size class. A fake IntersectionObserver collects the avatars that wait to be seen, and the
 * tests "scroll" by calling the collected callbacks. The photo provider is replaced in each
 * component test, so that the test decides when a picture arrives.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { EmployeePhotoProvider } from './employee-photo-provider';
import { InitialsPipe } from './initials.pipe';
import { PersonAvatarComponent, type AvatarSize } from './person-avatar.component';

test.each([
  ['Ana María Silva', 'AS'],
  ['  Cher ', 'CC'],
  ['😀a b', '😀b'],
  ['', ''],
  [undefined, ''],
])('the initials of "%s" are "%s"', (name, initials) => {
  // A single word counts as first and last, so "Cher" gives "CC". The emoji case needs splitting
  // by code points: the first UTF-16 unit alone would be half a character.
  expect(new InitialsPipe().transform(name)).toBe(initials);
});

/** The avatars that aren't visible yet. */
const unseen = new Set<() => void>();
/**
 * A callback may remove itself from the set during this loop, which a Set's forEach allows.
 */
const scrollToAll = () => unseen.forEach(see => see());

beforeEach(() => {
  class FakeObserver {
    private readonly see = () => this.callback([{ isIntersecting: true }]);
    constructor(private readonly callback: (entries: object[]) => void) {}
    /**
     * Adds the same function that disconnect removes. With a new closure for each call, nothing
     * would ever leave the set.
     */
    observe = () => unseen.add(this.see);
    disconnect = () => unseen.delete(this.see);
  }
  vi.stubGlobal('IntersectionObserver', FakeObserver);
});
afterEach(() => vi.unstubAllGlobals());

test('a picture is loaded when its avatar becomes visible; a cached one is shown at once', async () => {
  const getEmployeePhoto = vi.fn((id: string) => of(`blob:${id}`));
  // Undefined means "not known yet" and leads to a request; null would mean that there is no
  // picture.
  const getKnownPhoto = (id: string) => (id === '1|A' ? 'blob:known' : undefined);
  TestBed.configureTestingModule({
    providers: [{ provide: EmployeePhotoProvider, useValue: { getEmployeePhoto, getKnownPhoto } }],
  });
  const avatar = TestBed.createComponent(PersonAvatarComponent);
  const shownFor = async (id: string) => {
    avatar.componentRef.setInput('employee', { id, initials: 'AA' });
    await avatar.whenStable();
    return avatar.nativeElement.innerHTML;
  };
  expect(await shownFor('1|A')).toContain('blob:known');
  expect(await shownFor('2|A')).toContain('AA');
  // The first picture was known and the second avatar hasn't been seen, so neither needed a
  // request.
  expect(getEmployeePhoto).not.toHaveBeenCalled();

  scrollToAll();
  // Sets a new object with the same id. The id to load therefore doesn't change, and the loaded
  // picture stays.
  expect(await shownFor('2|A')).toContain('blob:2|A');
  expect(unseen.size).toBe(0);
});

test('an avatar never shows the previous person’s picture, even if that loads late', async () => {
  const first = new Subject<string>();
  const second = new Subject<string>();
  const getEmployeePhoto = (id: string) => (id === '1|A' ? first : second);
  TestBed.configureTestingModule({ providers: [{ provide: EmployeePhotoProvider, useValue: { getEmployeePhoto } }] });
  const avatar = TestBed.createComponent(PersonAvatarComponent);
  const shown = async () => {
    await avatar.whenStable();
    // Must come after the first wait, because the avatar starts observing only once its effects
    // have run.
    scrollToAll();
    await avatar.whenStable();
    const element: HTMLElement = avatar.nativeElement;
    return element.querySelector<HTMLElement>('.photo')?.style.backgroundImage ?? element.textContent.trim();
  };
  avatar.componentRef.setInput('employee', { id: '1|A', initials: 'AA' });
  expect(await shown()).toBe('AA');
  first.next('blob:first');
  expect(await shown()).toContain('blob:first');

  avatar.componentRef.setInput('employee', { id: '2|A', initials: 'BB' });
  expect(await shown()).toBe('BB');
  // Nothing is subscribed to the first employee's subject any longer, so BB's initials stay.
  first.next('blob:late');
  expect(await shown()).toBe('BB');
  // A URL in the employee record is shown without the provider; the second subject never emits.
  avatar.componentRef.setInput('employee', { id: '2|A', initials: 'BB', photoUrl: 'blob:known' });
  expect(await shown()).toContain('blob:known');
});

test('the class on the element determines its size unless the page sets one', async () => {
  @Component({
    template: '<pla-person-avatar class="tmb-avatar-size-l" [size]="size()" />',
    imports: [PersonAvatarComponent],
  })
  class Page {
    readonly size = signal<AvatarSize | '' | undefined>(undefined);
  }
  TestBed.configureTestingModule({
    providers: [{ provide: EmployeePhotoProvider, useValue: { getEmployeePhoto: () => of(null) } }],
  });
  const page = TestBed.createComponent(Page);
  const sizeClass = async (size: AvatarSize | '' | undefined) => {
    page.componentInstance.size.set(size);
    await page.whenStable();
    return page.nativeElement.firstChild.className;
  };
  expect(await sizeClass(undefined)).toBe('tmb-avatar-size-l');
  expect(await sizeClass('xs')).toBe('tmb-avatar-size-xs');
  // An empty string is a set size, so it overrides the class "l" and falls back to "m". Only
  // undefined keeps the class.
  expect(await sizeClass('')).toBe('tmb-avatar-size-m');
});
