import {
  addDays,
  addMonths,
  addWorkdays,
  type Day,
  instantOf,
  isWorkday,
  type Person,
  today,
  hasLeft,
} from '@stand-ins/records';
import { nextId, recordOf } from './record-keeping';

export interface TimeOffPlan {
  id: number;
  /** The plan's code, which is also the time code of its absences. */
  code: string;
  name: string;
  /** Days earned on the first of each month. */
  monthlyDays: number;
}

export const TIME_OFF_PLANS: TimeOffPlan[] = [
  { id: 1, code: 'VAC', name: 'Vacation', monthlyDays: 1.25 },
  { id: 2, code: 'SICK', name: 'Sick Leave', monthlyDays: 0.5 },
  { id: 3, code: 'PERS', name: 'Personal Day', monthlyDays: 0.25 },
];

export type TimeOffStatus = 'pending' | 'cancel-pending' | 'approved' | 'denied' | 'cancelled';

export interface RequestedDay {
  id: number;
  day: Day;
  hours: number;
  /** "HH:mm", for a part of the day. */
  start?: string;
  /** If it isn't that of the request: pta and ptm have requests with days of several plans. */
  planCode?: string;
  status: TimeOffStatus;
}

export interface TimeOffRequest {
  id: number;
  planCode: string;
  /** Sorted and never empty. Some products decide each day separately. */
  days: RequestedDay[];
  submittedAt: Date;
  comment?: string;
  /** Whether the request was changed after it was submitted. */
  isModified?: boolean;
  decisionComment?: string;
}

/** Changes of a balance other than approved time off. */
interface BalanceChange {
  id: number;
  planCode: string;
  day: Day;
  hours: number;
  kind: 'accrual' | 'adjustment';
  note?: string;
}

const MONTHS_BACK = 36;
const BY_WEIGHT: TimeOffStatus[] = ['pending', 'cancel-pending', 'approved', 'denied', 'cancelled'];

export const sumOfHours = (entries: readonly { hours: number }[]) =>
  Math.round(entries.reduce((sum, { hours }) => sum + hours, 0) * 100) / 100;

/** Whether the day is approved, including days whose cancellation is pending. */
export const isGranted = ({ status }: RequestedDay) => status === 'approved' || status === 'cancel-pending';

export const statusOf = ({ days }: TimeOffRequest) =>
  BY_WEIGHT.find(status => days.some(day => day.status === status))!;

/**
 * Applies a decision to the pending days: a request is approved or denied; a cancellation takes effect, or the day
 * stays approved.
 */
export function decide(days: RequestedDay[], approve: boolean): void {
  for (const day of days) {
    if (day.status === 'pending') day.status = approve ? 'approved' : 'denied';
    else if (day.status === 'cancel-pending') day.status = approve ? 'cancelled' : 'approved';
  }
}

/** An employee's requests and balances, in hours. All products show the same data in their own way. */
export class TimeOff {
  private readonly allChanges: BalanceChange[] = [];
  /** The first of the next month whose accruals are missing. */
  private nextAccrual = '9999';
  private readonly all: TimeOffRequest[] = [];
  readonly dailyHours: number;

  constructor(private readonly person: Person) {
    this.dailyHours = person.weeklyHours / 5;
    if (!person.isNewHire && !hasLeft(person)) this.makeUp();
  }

  /** The newest first, so that employees see at once what they have just submitted. */
  get requests(): TimeOffRequest[] {
    return this.all.toSorted((one, other) => +other.submittedAt - +one.submittedAt || other.id - one.id);
  }

  /** Areas add to this list. The server may run for longer than a month, so the latest accruals are added here. */
  get changes(): BalanceChange[] {
    for (; this.nextAccrual <= today(); this.nextAccrual = addMonths(this.nextAccrual, 1)) {
      for (const { code: planCode, monthlyDays } of this.nextAccrual < this.person.hiredOn ? [] : TIME_OFF_PLANS) {
        const hours = monthlyDays * this.dailyHours;
        this.allChanges.push({ id: nextId(), planCode, day: this.nextAccrual, hours, kind: 'accrual' });
      }
    }
    return this.allChanges;
  }

  earned(planCode: string, until: Day = today()): number {
    return sumOfHours(this.changes.filter(change => change.planCode === planCode && change.day <= until));
  }

  /** Approved time off, including future days up to `until`. */
  taken(planCode: string, until: Day = '9999'): number {
    return sumOfHours(
      this.daysWithPlan().filter(day => day.planCode === planCode && isGranted(day) && day.day <= until),
    );
  }

  /** The balance that can still be requested. */
  available(planCode: string): number {
    return sumOfHours([{ hours: this.earned(planCode) }, { hours: -this.taken(planCode) }]);
  }

  /** The approved time off of a day, for timesheets and schedules. */
  absenceOn(day: Day): (RequestedDay & { planCode: string }) | undefined {
    return this.daysWithPlan().find(requested => requested.day === day && isGranted(requested));
  }

  /** The first of these days that has already been approved or requested. */
  firstClash(days: readonly Day[]): Day | undefined {
    const held = this.daysWithPlan().filter(day => isGranted(day) || day.status === 'pending');
    return days.find(day => held.some(requested => requested.day === day));
  }

  /** Saves a request as pending. The caller must have checked it by its product's rules. */
  ask(planCode: string, days: Omit<RequestedDay, 'id' | 'status'>[], comment?: string): TimeOffRequest {
    const request: TimeOffRequest = {
      id: nextId(),
      planCode,
      days: days
        .toSorted((one, other) => one.day.localeCompare(other.day))
        .map(day => ({ ...day, id: nextId(), status: 'pending' })),
      submittedAt: new Date(),
      ...(comment && { comment }),
    };
    this.all.push(request);
    return request;
  }

  private daysWithPlan() {
    return this.all.flatMap(({ planCode, days }) => days.map(day => ({ ...day, planCode: day.planCode ?? planCode })));
  }

  /** The next 14 workdays and everything after 50 workdays stay free, so that testers can submit requests. */
  private makeUp(): void {
    // Nobody is away from both of their jobs on the same days.
    const own = (Number(this.person.eeid) + (this.person.coid ? 3 : 0)) % 7;
    const thisMonth = `${today().slice(0, 7)}-01`;
    this.nextAccrual = addMonths(thisMonth, -MONTHS_BACK);
    for (let back = MONTHS_BACK; back > 0; back--) {
      const first = addMonths(thisMonth, -back);
      if (first < this.person.hiredOn) continue;
      const planCode = back % 6 === 2 ? 'SICK' : back % 6 === 5 ? 'PERS' : 'VAC';
      this.addPast(planCode, addWorkdays(first, 3 + own), back % 3 === 1 ? 2 : 1, 'approved');
    }
    this.addPast('VAC', addWorkdays(today(), 15 + own), 2, 'approved', 'Long weekend with the family');
    this.addPast('VAC', addWorkdays(today(), 27 + own), 3, 'pending', 'My sister’s wedding');
    this.addPast('PERS', addWorkdays(today(), 40 + own), 1, 'denied').decisionComment =
      'We are short of people that day.';
    if (!this.person.account && own === 1 && isWorkday(today())) this.addPast('SICK', today(), 1, 'approved');
  }

  private addPast(planCode: string, first: Day, count: number, status: TimeOffStatus, comment?: string) {
    const days = Array.from({ length: count }, (_, index) => ({
      day: addWorkdays(first, index),
      hours: this.dailyHours,
    }));
    const request = this.ask(planCode, days, comment);
    request.submittedAt = instantOf(
      addDays(first < today() ? first : today(), status === 'pending' ? -1 : -9),
      '12:15',
    );
    for (const day of request.days) day.status = status;
    return request;
  }
}

/** For pta and ptm: some employees have asked for a vacation that ends with a personal day. */
export function addSecondPlan(person: Person): void {
  const waiting = timeOffOf(person).requests.find(({ days }) => days.length > 1 && days[0].status === 'pending');
  if (waiting && !person.account && Number(person.eeid) % 3 === 0) waiting.days.at(-1)!.planCode = 'PERS';
}

export const timeOffOf = recordOf(person => new TimeOff(person));
