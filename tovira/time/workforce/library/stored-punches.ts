import type { NewOfflinePunch, OfflinePunch, OfflineSession, ProductAnswer } from '@plugins/velquist/commands';
import { database, getCurrentSession, valueOf } from './session';

/**
 * The plug-in can only delete all punches of a person at once. So the punches that the server has accepted or
 * refused are remembered and left out of every list, until no others are left and all can be deleted.
 */

type Person = Pick<OfflineSession, 'serverUrl' | 'personId'>;

const answeredKey = ({ serverUrl, personId }: Person) => `UPLOADED_PUNCHES ${serverUrl} ${personId}`;

/** Runs its tasks one after the other. */
export function taskQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(task: () => Promise<Result>): Promise<Result> => (last = last.then(task, task)) as Promise<Result>;
}

/** Prevents a punch from being stored between reading the list and deleting it. */
const inTurn = taskQueue();

async function answeredFor(person: Person): Promise<number[]> {
  const { status, value } = await database.getGlobalProperty(answeredKey(person));
  return status && value ? (JSON.parse(value) as number[]) : [];
}

export const storePunch = (punch: NewOfflinePunch): Promise<ProductAnswer> =>
  inTurn(() => database.saveOfflinePunch(punch));

/** The punches of the session's person that the server hasn't accepted or refused yet. */
export async function getOfflinePunches(query: { serverTime: number | string }): Promise<ProductAnswer> {
  const answer = await database.getOfflinePunches(query);
  if (!answer.status) return answer;
  const answered = await answeredFor(await getCurrentSession());
  const waiting = valueOf<OfflinePunch[]>(answer).filter(({ punchTime }) => !answered.includes(punchTime));
  return { status: true, value: JSON.stringify(waiting) };
}

export const forgetPunches = (person: Person, punchTimes: number[]): Promise<void> =>
  inTurn(async () => {
    const answered = [...(await answeredFor(person)), ...punchTimes];
    await database.setGlobalProperty(answeredKey(person), JSON.stringify(answered));
    const current = await getCurrentSession().catch(() => null);
    if (!current || answeredKey(current) !== answeredKey(person)) return;
    const stored = valueOf<OfflinePunch[]>(await database.getOfflinePunches({ serverTime: Date.now() }));
    if (stored.some(({ punchTime }) => !answered.includes(punchTime))) return;
    if ((await database.deleteOfflinePunches()).status) await database.setGlobalProperty(answeredKey(person), '');
  });
