/*
 * Mounts `zuv-button` elements, operates them by key, pointer, script and attribute, and checks
 * what a page can observe: events, focus, form data, ARIA attributes and computed styles.
 * Recorders are attached before the action under test, and their arrays are compared afterwards. A
 * changed property or attribute reaches the shadow tree only with the next render, so tests wait
 * for `settled()` before they read the result. Focus is shared through the document, which is why
 * most key tests focus the button themselves first.
 */
import { expectAccessible, inner, mount, recordEvents, settled, userEvent } from '../../testing';

type Button = HTMLZuvButtonElement;
const native = (button: Element) => inner<HTMLButtonElement>(button, 'button');
/**
 * The computed style is live: a value read from it later reflects the state at that moment, not at
 * the call.
 */
const box = (button: Element) => getComputedStyle(inner(button, '.zuv-button-inner'));

describe('use', () => {
  // The keydown emits first and sets `isKeypress`. The click that follows has `detail` 0, so
  // `checkClick` stores it as `keyClick` and `handleClick` doesn't emit again. The one event left
  // carries the KeyboardEvent; a MouseEvent here would mean that the click had reported the use.
  test.each([
    ['Enter', '{Enter}', KeyboardEvent],
    ['Space', ' ', KeyboardEvent],
  ])('%s tells once that the button was used, though the key also makes a click', async (_, key, kind) => {
    const button = await mount('<zuv-button>Save</zuv-button>');
    const uses = recordEvents(button, 'zuvMenuTrigger');
    const clicks = recordEvents(button, 'click');
    button.focus();
    await userEvent.keyboard(key);
    expect(clicks).toHaveLength(1);
    expect(uses.map(({ detail }) => detail)).toEqual([expect.any(kind)]);
  });

  // `>3/` holds the key for three keydowns and then releases it. The second and third have
  // `repeat` set, so `handleKeyDown` cancels them before it emits.
  test.each([
    ['Enter', '{Enter>3/}'],
    ['Space', '{ >3/}'],
  ])('%s presses the button once if it is held down', async (_, keys) => {
    const button = await mount('<zuv-button>Clock on</zuv-button>');
    const uses = recordEvents(button, 'zuvMenuTrigger');
    const clicks = recordEvents(button, 'click');
    button.focus();
    await userEvent.keyboard(keys);
    expect([uses.length, clicks.length]).toEqual([1, 1]);
  });

  test('Enter is reported once, even if a listener moves the focus away and back', async () => {
    const place = await mount('<div><zuv-button>Save</zuv-button><input /></div>');
    const [button, input] = place.children as unknown as [Button, HTMLInputElement];
    const uses = recordEvents(button, 'zuvMenuTrigger');
    // Moving the focus away fires `reportBlur`, which clears `isKeypress` in the middle of the
    // emit. `handleKeyDown` sets the flag only after the listeners have run; set earlier, it would
    // be lost here and the click would count as a second use.
    button.addEventListener('zuvMenuTrigger', () => {
      input.focus();
      button.focus();
    });
    button.focus();
    await userEvent.keyboard('{Enter}');
    expect(uses).toHaveLength(1);
  });

  test('Enter is reported once, even if the page moves the focus on the click', async () => {
    const place = document.createElement('div');
    const button = document.createElement('zuv-button');
    const input = document.createElement('input');
    // Before the button is in the page, as Angular does it.
    button.addEventListener('click', () => input.focus());
    place.append(button, input);
    // The empty place is mounted first, so that the page's click listener is registered before the
    // button is connected and runs before `handleClick`. Its `input.focus()` clears `isKeypress`,
    // but `checkClick` has already stored the event in the capture phase, so the click is still
    // recognised as the key's own.
    (await mount('<div></div>')).append(place);
    await settled();
    const uses = recordEvents(button, 'zuvMenuTrigger');
    button.focus();
    await userEvent.keyboard('{Enter}');
    expect([uses.length, document.activeElement]).toEqual([1, input]);
  });

  test.each([
    ['Enter', '{Enter}', () => undefined],
    ['Space', ' ', () => undefined],
    ['Enter, after a promise', '{Enter}', async () => void (await Promise.resolve())],
  ])('%s does nothing to what a listener focuses', async (_, key, wait) => {
    // Both targets would show a stray key press: the textarea would receive a line break or a
    // space, and the native button would be clicked.
    const place = await mount('<div><zuv-button>Save</zuv-button><textarea></textarea><button>Cancel</button></div>');
    const [button, text, cancel] = place.children as unknown as [Button, HTMLTextAreaElement, HTMLButtonElement];
    const cancels = recordEvents(cancel, 'click');
    for (const next of [text, cancel]) {
      const moveOn = async () => {
        await wait();
        next.focus();
      };
      // The listener is added anew for both targets, so `once` keeps the first one from running
      // again and focusing the textarea in the second round.
      button.addEventListener('zuvMenuTrigger', () => void moveOn(), { once: true });
      button.focus();
      await userEvent.keyboard(key);
      expect(document.activeElement).toBe(next);
    }
    expect([text.value, cancels.length]).toEqual(['', 0]);
  });

  test('an Enter that is held down does nothing to what a listener focuses, the next Enter does', async () => {
    const place = await mount('<div><zuv-button>Open</zuv-button><zuv-button>Cancel</zuv-button></div>');
    const [button, cancel] = place.children as unknown as [Button, Button];
    const cancels = recordEvents(cancel, 'zuvMenuTrigger');
    // The first keydown moves the focus, so the repeats arrive at the second button. It ignores
    // them because of `event.repeat`, though it never saw the key go down. The separate Enter
    // afterwards isn't a repeat and does count.
    button.addEventListener('zuvMenuTrigger', () => cancel.focus());
    button.focus();
    await userEvent.keyboard('{Enter>3/}');
    expect(cancels).toHaveLength(0);
    await userEvent.keyboard('{Enter}');
    expect(cancels).toHaveLength(1);
  });

  test('a click by pointer or script is reported once', async () => {
    const button = await mount('<zuv-button>Save</zuv-button>');
    const uses = recordEvents(button, 'zuvMenuTrigger');
    const clicks = recordEvents(button, 'click');
    await userEvent.click(button);
    // A script's click targets the host, not the native button. `checkClick` redirects it, and the
    // page must still see one click for it: one by pointer plus one by script makes two.
    button.click();
    expect(clicks).toHaveLength(2);
    expect(uses.map(({ detail }) => detail)).toEqual([expect.any(MouseEvent), expect.any(MouseEvent)]);
  });

  test('a click is reported even if the page cancelled the key press before it', async () => {
    const button = await mount('<zuv-button>Open</zuv-button>');
    // Cancelling the keydown prevents its click, but `handleKeyDown` still runs and leaves
    // `isKeypress` set with no click to clear it.
    button.addEventListener('keydown', event => event.preventDefault(), { once: true });
    button.focus();
    await userEvent.keyboard('{Enter}');
    // Recording starts after the Enter, which has itself been reported. The pointer's click has a
    // `detail` of 1, so the leftover flag doesn't make it pass for the key's click.
    const uses = recordEvents(button, 'zuvMenuTrigger');
    await userEvent.click(button);
    expect(uses).toHaveLength(1);
  });

  // The swiper class makes `handleKeyDown` return early, so `isKeypress` stays false and the click
  // that Enter causes is reported like any other, with a MouseEvent.
  test('a slider button reports a key press only through its click', async () => {
    const button = await mount('<zuv-button class="swiper-button-next">Next</zuv-button>');
    const uses = recordEvents(button, 'zuvMenuTrigger');
    button.focus();
    await userEvent.keyboard('{Enter}');
    expect(uses.map(({ detail }) => detail)).toEqual([expect.any(MouseEvent)]);
  });

  test('a button that is enabled again gets its focus back, unless the user has moved on', async () => {
    const place = await mount('<div><zuv-button>Save</zuv-button><input /></div>');
    const [button, input] = place.children as unknown as [Button, HTMLInputElement];
    const disable = async (disabled: boolean) => {
      button.disabled = disabled;
      await settled();
    };
    button.focus();
    await disable(true);
    // The render that disables the button blurs it and remembers that it had the focus. When it is
    // enabled again, it takes the focus back only if the body, or nothing, has it; in the second
    // round the input does, so the button leaves it there.
    expect(document.activeElement).toBe(document.body);
    await disable(false);
    expect(document.activeElement).toBe(button);
    await disable(true);
    input.focus();
    await disable(false);
    expect(document.activeElement).toBe(input);
  });

  test('a small button accepts taps around it', async () => {
    const place = await mount(
      '<div style="padding: 10px"><zuv-button icon-only aria-label="Info">i</zuv-button></div>',
    );
    const { left, top, width, height } = place.firstElementChild!.getBoundingClientRect();
    // `elementFromPoint` on the document gives the host for hits inside its shadow tree. The box
    // is 40px high, so `top + 41` lies just below it and still hits, while `top + 43` misses: the
    // extra area ends between them.
    const isHit = (x: number, y: number) => document.elementFromPoint(x, y) === place.firstElementChild;
    expect([width, height]).toEqual([40, 40]);
    expect([isHit(left - 1, top + 20), isHit(left + 20, top + 41), isHit(left + 20, top + 43)]).toEqual([
      true,
      true,
      false,
    ]);
  });

  test('Enter follows a link, Space does not', async () => {
    const link = await mount('<zuv-button role="link" type="submit">Details</zuv-button>');
    const uses = recordEvents(link, 'zuvMenuTrigger');
    const clicks = recordEvents(link, 'click');
    expect(link.hasAttribute('role')).toBe(false);
    // The role moves from the host to the native button, and for a link the native type is
    // "button" whatever `type` says.
    expect([native(link).getAttribute('role'), native(link).type]).toEqual(['link', 'button']);
    link.focus();
    await userEvent.keyboard(' ');
    expect([uses.length, clicks.length]).toEqual([0, 0]);
    await userEvent.keyboard('{Enter}');
    expect([uses.length, clicks.length]).toEqual([1, 1]);
  });

  test('a disabled button loses the focus, and neither keys, pointer nor scripts use it', async () => {
    const button = await mount<Button>('<zuv-button>Save</zuv-button>');
    const uses = recordEvents(button, 'zuvMenuTrigger');
    const clicks = recordEvents(button, 'click');
    button.focus();
    button.disabled = true;
    await settled();
    expect(document.activeElement).toBe(document.body);
    // The native `disabled` doesn't stop a script's click on the host; `checkClick` does, in the
    // capture phase, before the recorder's listener gets it.
    button.click();
    await userEvent.keyboard('{Tab}{Enter}');
    expect([uses.length, clicks.length]).toEqual([0, 0]);
    expect(native(button).disabled).toBe(true);
  });

  test('a disabled button that is busy keeps the focus, but can’t be pressed', async () => {
    const button = await mount<Button>('<zuv-button>Save</zuv-button>');
    const uses = recordEvents(button, 'zuvMenuTrigger');
    const clicks = recordEvents(button, 'click');
    button.focus();
    // Both properties are set before the next render. If `disabled` were rendered alone first, the
    // button would be blurred and the test couldn't show that a busy one keeps the focus.
    Object.assign(button, { disabled: true, ariaBusy: 'true' });
    await settled();
    expect([document.activeElement, native(button).getAttribute('aria-disabled')]).toEqual([button, 'true']);
    await userEvent.keyboard('{Enter} ');
    button.click();
    expect([uses.length, clicks.length]).toEqual([0, 0]);
    // No property of the component changes here. The page observer notices `aria-busy` and forces
    // a render, in which the button becomes natively disabled and gives up the focus.
    button.ariaBusy = 'false';
    await settled();
    expect([document.activeElement, native(button).disabled]).toEqual([document.body, true]);
  });

  test('stepper buttons also ask for the next or the previous step', async () => {
    const button = await mount('<zuv-button zuv-stepper-next-button>Next</zuv-button>');
    const steps = [recordEvents(document, 'zuvStepperNext'), recordEvents(document, 'zuvStepperPrev')];
    await userEvent.click(button);
    expect(steps.map(events => events.length)).toEqual([1, 0]);
  });
});

describe('in a form', () => {
  const submissions = (form: HTMLElement) => {
    const sent: Record<string, FormDataEntryValue>[] = [];
    form.addEventListener('submit', event => {
      event.preventDefault();
      // Passing the submitter adds its name and value to the data. The submitter is the hidden
      // button in the form, so `do: 'save'` shows that it carries the settings of the
      // `zuv-button`.
      sent.push(Object.fromEntries(new FormData(event.target as HTMLFormElement, event.submitter)));
    });
    return sent;
  };

  // An unknown type such as "foo" falls back to "button" and leaves the form alone.
  test.each([
    ['submit', 1],
    ['reset', 0],
    ['button', 0],
    ['foo', 0],
  ])('a click on type "%s" submits %i times', async (type, times) => {
    const form = await mount(`
      <form><input name="city" value="Ghent" /><zuv-button type="${type}" name="do" value="save">Go</zuv-button></form>`);
    const sent = submissions(form);
    const clicks = recordEvents(form, 'click');
    const input = form.querySelector('input')!;
    input.value = 'Bruges';
    await userEvent.click(form.querySelector('zuv-button')!);
    expect(sent).toEqual(Array.from({ length: times }, () => ({ city: 'Bruges', do: 'save' })));
    expect(input.value).toBe(type === 'reset' ? 'Ghent' : 'Bruges');
    // Pressing the hidden button makes a second click inside the form, which is stopped at that
    // button; the form sees only the user's.
    expect(clicks).toHaveLength(1);
  });

  test('it belongs to the form that it names, and follows when the name changes or the button moves', async () => {
    const page = await mount(`
      <div><form id="one"><zuv-button type="submit" form="two">Go</zuv-button></form><form id="two"></form></div>`);
    const [one, two] = Array.from(page.querySelectorAll('form')).map(submissions);
    const button = page.querySelector('zuv-button')!;
    await userEvent.click(button);
    button.form = 'one';
    await settled();
    await userEvent.click(button);
    button.remove();
    // `querySelectorAll` doesn't look into shadow trees, so a count of 0 means that the hidden
    // button has left the page together with its host.
    expect([one.length, two.length, page.querySelectorAll('button').length]).toEqual([1, 1, 0]);
  });

  test('Enter in a text field submits, unless the button is disabled', async () => {
    // Two fields are needed: browsers submit a form with a single text field on Enter even without
    // a submit button, which would hide a missing hidden button.
    const form = await mount('<form><input /><input /><zuv-button type="submit">Go</zuv-button></form>');
    const sent = submissions(form);
    await userEvent.type(form.querySelector('input')!, 'x{Enter}');
    expect(sent).toHaveLength(1);
    form.querySelector('zuv-button')!.disabled = true;
    await userEvent.type(form.querySelector('input')!, 'x{Enter}');
    expect(sent).toHaveLength(1);
  });
});

describe('for assistive technology', () => {
  test('ARIA attributes move to the native button, whenever the page sets them', async () => {
    const button = await mount('<zuv-button aria-label="Open menu" aria-pressed="true">Menu</zuv-button>');
    expect(native(button).getAttribute('aria-label')).toBe('Open menu');
    // `isToggle` is off, and the native button's own `aria-pressed` comes after the delegated
    // attributes and overrides them, so the page's value is dropped.
    expect(native(button).hasAttribute('aria-pressed')).toBe(false);
    // The second round proves that the attribute is picked up again after the button has removed
    // it from the host. "false" is a non-empty string, so it is passed on too.
    for (const isOpen of ['true', 'false']) {
      button.setAttribute('aria-expanded', isOpen);
      await settled();
      expect(native(button).getAttribute('aria-expanded')).toBe(isOpen);
      expect(button.hasAttribute('aria-expanded')).toBe(false);
    }
    await expectAccessible(button);
  });

  test('the tooltip and then the description describe it; a toggle exposes its state', async () => {
    const button = await mount(
      '<zuv-button tooltip-text="Saves all" description="Takes a while" is-toggle selected>Save</zuv-button>',
    );
    expect(native(button).getAttribute('aria-describedby')).toBe('btn-tooltip btn-desc');
    expect(native(button).getAttribute('aria-pressed')).toBe('true');
  });

  test("a page's own description reaches the native button, as it reads when the button takes the focus", async () => {
    const page = await mount('<div><zuv-button aria-describedby="hint">Save</zuv-button><p id="hint">Old</p></div>');
    // This text lies outside the button, where the page observer doesn't look. The copy in the
    // shadow tree is refreshed because `reportFocus` forces a render when the page describes the
    // button.
    page.querySelector('p')!.textContent = 'Sends it to your manager';
    const button = page.querySelector('zuv-button')!;
    button.focus();
    await settled();
    expect(native(button).getAttribute('aria-describedby')).toBe('hint');
    expect(button.shadowRoot!.getElementById('hint')!.textContent).toBe('Sends it to your manager');
  });

  test('the ring shows for the keyboard only', async () => {
    const button = await mount('<zuv-button emphasis="mid">Save</zuv-button>');
    const ring = () => getComputedStyle(inner(button, '.zuv-button-inner'), '::after');
    await userEvent.click(button);
    expect(ring().content).toBe('none');
    // Any key press while the button has the focus is enough to show the ring; Shift is used
    // because it doesn't press the button.
    await userEvent.keyboard('{Shift}');
    expect([ring().borderTopWidth, ring().top]).toEqual(['3px', '-6px']);
  });
});

describe('look', () => {
  test('emptying the label or adding one later switches between icon button and button', async () => {
    const button = await mount('<zuv-button parent-icon="close">Close</zuv-button>');
    const isIconButton = () => button.classList.contains('zuv-button-icon');
    expect(isIconButton()).toBe(false);
    // This edits the text node in place, while `append` below adds a new one, so both kinds of
    // change must cause a render. A label of blanks counts as empty after trimming.
    button.firstChild!.textContent = ' ';
    await settled();
    expect(isIconButton()).toBe(true);
    button.append('Close');
    await settled();
    expect(isIconButton()).toBe(false);
  });

  test('colours follow the surface, the emphasis and the page', async () => {
    const page = await mount(`
      <div style="background: white">
        <zuv-button>Save</zuv-button>
        <zuv-button emphasis="loud">Save</zuv-button>
        <zuv-button style="--zuv_sys_color_buttonBg_highEmphasis_enabled: rgb(1, 2, 3)">Save</zuv-button>
        <zuv-button emphasis="mid">Save</zuv-button>
        <div style="background: #323232"><zuv-button emphasis="mid">Save</zuv-button></div>
        <zuv-button manual-color is-dark emphasis="low">Save</zuv-button>
      </div>`);
    // A pointer left over a button would give it hover colours.
    await userEvent.unhover(page);
    // The order follows the markup. "loud" is no known emphasis and must look like "high"; the
    // last button ignores the white surface and follows `is-dark` because of `manual-color`.
    const [high, unknown, own, mid, onDark, manual] = Array.from(page.querySelectorAll('zuv-button')).map(box);
    expect([high.minHeight, high.borderRadius]).toEqual(['36px', '18px']);
    expect([high.backgroundColor, unknown.backgroundColor]).toEqual(['rgb(1, 118, 178)', 'rgb(1, 118, 178)']);
    expect(own.backgroundColor).toBe('rgb(1, 2, 3)');
    expect([mid.borderTopWidth, mid.borderTopColor]).toEqual(['1px', 'rgb(1, 118, 178)']);
    expect([onDark.color, manual.color]).toEqual(['rgb(255, 255, 255)', 'rgb(255, 255, 255)']);
  });

  test('a badge on the icon gets room beside it', async () => {
    const button = await mount(`
      <zuv-button>Inbox<zuv-icon slot="child-icon" name="mail" has-badge badge-value="12" badge-position="middle"></zuv-icon></zuv-button>`);
    // The class comes late: the measurement is debounced by 100 ms and then waits for the icon to
    // be ready.
    await expect.poll(() => button.classList.contains('zuv-has-badge')).toBe(true);
    const width = inner(button.querySelector('zuv-icon')!, 'zuv-badge').offsetWidth;
    // 4 is 0.25rem at a root size of 16px, and 6 is the extra for the "middle" position. A badge
    // 24px wide would give 4 + 6 + 24 - 20 = 14px.
    expect(getComputedStyle(button).paddingRight).toBe(`${4 + 6 + width - 20}px`);
  });

  test('with text twice as large nothing is cut off on a phone', async () => {
    document.documentElement.style.fontSize = '32px';
    const button = await mount('<zuv-button size="large" parent-icon="calendar">Request unpaid time off</zuv-button>');
    const label = inner(button, '.zuv-button-inner');
    expect(button.getBoundingClientRect().right).toBeLessThanOrEqual(innerWidth);
    // Content that overflows makes the scroll size larger than the client size, so equal sizes
    // mean that the label fits.
    expect([label.scrollWidth, label.scrollHeight]).toEqual([label.clientWidth, label.clientHeight]);
    // The root element outlives the test, and sizes in rem elsewhere count on the default.
    document.documentElement.style.fontSize = '';
  });
});
