import { tembraConfig } from '../../utils';

interface ClockSettings {
  is24Hour: boolean;
  hasSeconds: boolean;
  timeFormat?: string;
  languageFormat?: string;
}

const MINUTES_OF_DAY = 24 * 60;
const VALUE = /^([01]\d|2[0-3]):([0-5]\d)(?::([0-5]\d))?$/;
/** "9", "930", "9:30", "9h30", "09:30:15". */
const DIGITS = /^\D*(\d{1,2}?)(?:\D{0,3}(\d{2})(?:\D{0,3}(\d{2}))?)?\D*$/;

/** Writes times of day, "HH:mm" or "HH:mm:ss", for the user, and reads what they type. */
export class Clock {
  private readonly formatter: Intl.DateTimeFormat;

  constructor(private readonly settings: ClockSettings) {
    const { is24Hour, hasSeconds, languageFormat } = settings;
    const options: Intl.DateTimeFormatOptions = {
      hour: is24Hour ? '2-digit' : 'numeric',
      minute: '2-digit',
      second: hasSeconds ? '2-digit' : undefined,
      hourCycle: is24Hour ? 'h23' : 'h12',
    };
    try {
      const language = languageFormat || tembraConfig.get('language') || 'en';
      this.formatter = new Intl.DateTimeFormat(language.replaceAll('_', '-'), options);
    } catch {
      this.formatter = new Intl.DateTimeFormat('en', options);
    }
  }

  /** Empty if the value isn't a time. */
  format(value: string): string {
    const match = VALUE.exec(value);
    if (!match) return '';
    const date = atTime(Number(match[1]), Number(match[2]), Number(match[3] ?? 0));
    const { timeFormat } = this.settings;
    const moment = timeFormat ? tembraConfig.get('moment') : undefined;
    // Some languages have a narrow space before "PM", which nobody can type.
    return (moment ? moment(date).format(timeFormat) : this.formatter.format(date)).replace(/\s/g, ' ');
  }

  /** Returns undefined if the text isn't a time. Without "AM" or "PM" it is read on the 24-hour clock. */
  parse(text: string): string | undefined {
    const match = DIGITS.exec(text);
    if (!match) return undefined;
    const [hours, minutes, seconds] = match.slice(1).map(part => Number(part ?? 0));
    const word = toWord(text);
    const [isMorning, isAfternoon] = [this.namesHalf(word, 9, 'am'), this.namesHalf(word, 21, 'pm')];
    const hasHalf = isMorning !== isAfternoon;
    if (hours > 23 || minutes > 59 || seconds > 59 || (hasHalf && (isMorning ? hours > 12 : hours === 0)))
      return undefined;
    // Letters that the clock does not write itself, such as the "h" of "9h30".
    if (!hasHalf && word.length > 1 && word !== toWord(this.format('09:30'))) return undefined;
    return this.toValue(hasHalf ? (hours % 12) + (isAfternoon ? 12 : 0) : hours, minutes, seconds);
  }

  /** The times of a day, at an interval in minutes. */
  list(step: number): string[] {
    return Array.from({ length: Math.ceil(MINUTES_OF_DAY / step) }, (_, index) =>
      this.toValue(Math.floor((index * step) / 60), (index * step) % 60, 0),
    );
  }

  private toValue(...parts: [hours: number, minutes: number, seconds: number]): string {
    return parts
      .slice(0, this.settings.hasSeconds ? 3 : 2)
      .map(part => String(part).padStart(2, '0'))
      .join(':');
  }

  private namesHalf(word: string, hour: number, english: string): boolean {
    return !!word && [english, toWord(this.format(this.toValue(hour, 0, 0)))].some(name => name.startsWith(word));
  }
}

/** Uses a day on which no clocks change. */
const atTime = (hours: number, minutes: number, seconds: number) => new Date(2001, 0, 15, hours, minutes, seconds);
const toWord = (text: string) => text.toLowerCase().replace(/\P{L}/gu, '');
