/*
 * Exercises the icon component in a real page, with window.fetch replaced in the tests that care
 * about requests. Each fake drawing carries its name as its title, so the text inside the icon
 * tells which drawing is on display. Drawing happens after a promise and a render, so tests wait
 * with settled or waitFor before they look. The tests on size, badge, keys and direction read
 * computed styles or recorded events instead.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../testing';

const drawing = (name: string) => `<svg><title>${name}</title></svg>`;
const shown = (icon: Element) => inner(icon, '.zuv-icon-inner').textContent;

afterEach(() => vi.restoreAllMocks());

/** Answers requests for files under /icons/ with a drawing of that name, all others from the server. */
function serveIcons() {
  // Keeps the real fetch before the spy replaces it. Without this copy, the pass-through below
  // would call the mock again without end.
  const { fetch } = window;
  const requested: string[] = [];
  vi.spyOn(window, 'fetch').mockImplementation(async (address, options) => {
    const name = /^\/icons\/(.+)\.svg$/.exec(String(address))?.[1];
    if (!name) return fetch(address, options);
    requested.push(name);
    // The 404 answer still has a drawing as its body, so an icon that ignored the status would
    // show "missing" and fail the test.
    return name === 'missing' ? new Response(drawing(name), { status: 404 }) : new Response(drawing(name));
  });
  return requested;
}

test('a name shows the file of the icon set, in any case of its letters', async () => {
  const icon = await mount<HTMLZuvIconElement>('<zuv-icon name="Calendar"></zuv-icon>');
  await vi.waitFor(() => inner(icon, 'svg path'));
  icon.name = 'two words';
  await settled();
  expect(icon.shadowRoot?.querySelector('svg')).toBeNull();
});

test('icons of one address share a request, also a failed one', async () => {
  const requested = serveIcons();
  const icons = await mount(`
    <div>
      <zuv-icon src="/icons/shared.svg"></zuv-icon>
      <zuv-icon src=" /icons/shared.svg "></zuv-icon>
      <zuv-icon src="/icons/missing.svg"></zuv-icon>
    </div>`);
  // The failed icon ends up empty because load runs the same show function after success and
  // failure.
  await vi.waitFor(() => expect([...icons.children].map(shown)).toEqual(['shared', 'shared', '']));
  // Mounted after the failure is known. A second "missing" in the list below would mean that
  // failures are not remembered.
  await mount('<zuv-icon src="/icons/missing.svg"></zuv-icon>');
  expect(requested).toEqual(['shared', 'missing']);
});

test('a drawing inside its address shows without a request', async () => {
  const fetch = vi.spyOn(window, 'fetch');
  // Encoding turns "100%" into "100%25". The text comes back right only if the address is decoded
  // exactly once.
  const icon = await mount(`<zuv-icon src="data:image/svg+xml,${encodeURIComponent(drawing('100%'))}"></zuv-icon>`);
  expect(shown(icon)).toBe('100%');
  expect(fetch).not.toHaveBeenCalled();
});

test('an icon changed while it loads shows the last drawing, whichever arrives last', async () => {
  // Holds the resolve function of each pending request by address, so the test decides which
  // answer arrives first.
  const answers: Record<string, (answer: Response) => void> = {};
  vi.spyOn(window, 'fetch').mockImplementation(address => new Promise(resolve => (answers[String(address)] = resolve)));
  const icon = await mount<HTMLZuvIconElement>('<zuv-icon src="/icons/slow.svg"></zuv-icon>');
  icon.src = '/icons/quick.svg';
  await settled();
  answers['/icons/quick.svg'](new Response(drawing('quick')));
  await vi.waitFor(() => expect(shown(icon)).toBe('quick'));
  // The late answer belongs to an address the icon no longer has, so load's address check must
  // drop it.
  answers['/icons/slow.svg'](new Response(drawing('slow')));
  await settled();
  expect(shown(icon)).toBe('quick');
});

test('a lazy icon loads once it comes into view', async () => {
  const requested = serveIcons();
  // The margin pushes the icon far below the viewport, so the observer has no intersection to
  // report until the scroll.
  const icon = await mount('<zuv-icon lazy src="/icons/below.svg" style="margin-top: 5000px"></zuv-icon>');
  expect(requested).toEqual([]);
  icon.scrollIntoView();
  await vi.waitFor(() => expect(shown(icon)).toBe('below'));
});

test('sizes and colours come by name or as CSS values', async () => {
  const icon = await mount<HTMLZuvIconElement>('<zuv-icon name="calendar"></zuv-icon>');
  const look = () => {
    const { width, height, color } = getComputedStyle(icon);
    return [width, height, color];
  };
  expect(look()).toEqual(['24px', '24px', 'rgba(0, 0, 0, 0.55)']);
  Object.assign(icon, { size: 'logo', color: 'important' });
  await settled();
  expect(look()).toEqual(['72px', '24px', 'rgb(220, 12, 34)']);
  // customSize is in rem: 2 × 16px gives 32px. The colour is not one of the named ones, so it goes
  // into the inline style.
  Object.assign(icon, { customSize: 2, size: undefined, color: 'rgb(1, 2, 3)' });
  await settled();
  expect(look()).toEqual(['32px', '32px', 'rgb(1, 2, 3)']);
});

test('a new badge value shows and is reported', async () => {
  const icon = await mount('<zuv-icon name="inbox" has-badge badge-value="3"></zuv-icon>');
  const badge = inner(icon, '.zuv-top zuv-badge');
  const changes = recordEvents(icon, 'zuvBadgeValueChanged');
  icon.setAttribute('badge-value', '4');
  await settled();
  expect(inner(badge, 'span').textContent).toBe('4');
  expect(changes).toHaveLength(1);
});

test('an icon that a page made a button is pressed by Enter and Space', async () => {
  const icon = await mount('<zuv-icon name="close" role="button" tabindex="0" icon-aria-label="Remove"></zuv-icon>');
  const clicks = recordEvents(icon, 'zuvIconClicked');
  icon.focus();
  // Three keys are typed, Enter, Space and x, but only the first two may click.
  await userEvent.keyboard('{Enter} x');
  expect(clicks).toHaveLength(2);
});

test('flipRtl mirrors the drawing only where text runs from right to left', async () => {
  const texts = await mount(`
    <div>
      <p dir="rtl"><zuv-icon name="calendar" flip-rtl></zuv-icon></p>
      <p dir="ltr"><zuv-icon name="calendar" flip-rtl></zuv-icon></p>
    </div>`);
  const icons = [...texts.querySelectorAll('zuv-icon')];
  // The first matrix turns x into −x and leaves y alone, a mirror image.
  expect(icons.map(icon => getComputedStyle(inner(icon, '.zuv-icon-inner')).transform)).toEqual([
    'matrix(-1, 0, 0, 1, 0, 0)',
    'none',
  ]);
});
