import { Component, computed, inject, input } from '@angular/core';
import { PlaTimePipe } from '../formats/time.pipes';

/** A time of day in large type, with a small "PM" after it if the language uses it. For use in a `pla-figure`. */
@Component({
  selector: 'pla-clock',
  template: '{{ parts()[0] }} <small>{{ parts()[1] }}</small>',
  styles: `
    small {
      font-size: 1.125rem;
    }
  `,
})
export class ClockComponent {
  private readonly times = inject(PlaTimePipe);

  readonly time = input.required<Date | string>();
  readonly timeZone = input<string | null>();
  /** As for `plaTime`. */
  readonly pattern = input<string>();

  protected readonly parts = computed(() => {
    const text = this.times.transform(this.time(), this.timeZone(), this.pattern());
    const digits = /^.*\d/.exec(text)?.[0] ?? '';
    return [digits, text.slice(digits.length).trim()];
  });
}
