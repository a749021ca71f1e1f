/*
 * Renders five buttons in one template and compares the accessible names they end up with; the
 * schema makes Angular accept the custom element without a definition.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ZuvButtonAriaDirective } from './button-aria.directive';

@Component({
  imports: [ZuvButtonAriaDirective],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <zuv-button> Continue </zuv-button>
    <zuv-button aria-label="Send the form">Continue</zuv-button>
    <zuv-button icon-only>Continue</zuv-button>
    <zuv-button aria-describedby="hint">Continue</zuv-button>
    <zuv-button></zuv-button>
  `,
})
class Buttons {}

test('only a text button without a name is named by its text', () => {
  const fixture = TestBed.createComponent(Buttons);
  fixture.detectChanges();
  const buttons = [...fixture.nativeElement.querySelectorAll('zuv-button')] as HTMLElement[];
  const names = buttons.map(button => button.getAttribute('aria-label'));
  // In template order: the trimmed text, the label already given, two buttons that the directive's
  // selector excludes, and one without text.
  expect(names).toEqual(['Continue', 'Send the form', null, null, null]);
});
