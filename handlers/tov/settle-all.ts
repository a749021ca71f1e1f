/** Waits for all promises. Rejects with a list of all errors if there are any, otherwise resolves with the outcomes. */
export async function settleAll<Value>(promises: readonly Promise<Value>[]): Promise<PromiseSettledResult<Value>[]> {
  const outcomes = await Promise.allSettled(promises);
  const reasons = outcomes.flatMap(outcome => (outcome.status === 'rejected' ? [outcome.reason as unknown] : []));
  if (reasons.length) throw reasons;
  return outcomes;
}
