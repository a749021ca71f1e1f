/** Waits for all promises. Fails with the reasons of those that failed, in their order, else gives all outcomes. */
export async function settleAll<Value>(promises: readonly Promise<Value>[]): Promise<PromiseSettledResult<Value>[]> {
  const outcomes = await Promise.allSettled(promises);
  const reasons = outcomes.flatMap(outcome => (outcome.status === 'rejected' ? [outcome.reason as unknown] : []));
  if (reasons.length) throw reasons;
  return outcomes;
}
