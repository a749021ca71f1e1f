import type { VaqChoice } from '../vaq-api';
import type { VaqCascade, VaqCascadeDetail, VaqLaborMetricData, VaqLaborMetricMap } from './labor-metrics-api';

export interface HeldChoice<Value = VaqChoice> {
  label: string;
  value: Value;
}

/** The values of a labor metric form, by the code of the metric. */
export type LaborMetricFormValues = Record<
  string,
  HeldChoice | HeldChoice<VaqChoice[]> | string | number | null | undefined
>;

/** The choices that each metric may offer. A metric without an entry isn't limited. */
export type CascadeResult = Record<string, VaqChoice[] | undefined>;

export const choicesOf = (held: LaborMetricFormValues[string]): VaqChoice[] =>
  typeof held === 'object' && held ? [held.value].flat() : [];
export const choiceOf = (held: LaborMetricFormValues[string]): VaqChoice | undefined => choicesOf(held).at(0);

/** Converts the values of a form for a request: only metrics that have a value. */
export function laborMetricMapOf(values: LaborMetricFormValues): VaqLaborMetricMap {
  return Object.fromEntries(
    Object.entries(values).flatMap(([code, held]) =>
      held == null || held === '' ? [] : [[code, typeof held === 'object' ? held.value : held]],
    ),
  );
}

const idOf = (value?: VaqLaborMetricMap[string] | null) =>
  typeof value === 'object'
    ? [value ?? []]
        .flat()
        .map(({ id }) => id)
        .sort()
        .join()
    : value;

/** Whether the labor metrics include all that the user has chosen. The server may have added others. */
export const includesChosen = (booked: VaqLaborMetricMap, chosen: VaqLaborMetricMap): boolean =>
  Object.entries(chosen).every(([code, value]) => idOf(value) === idOf(booked[code]));

/**
 * Walks down from a level (the first is 1) along the selected choices. A choice without details doesn't limit the
 * levels below it.
 */
const cascadeWalkBy = (key: 'id' | 'code') =>
  function walk(
    values: LaborMetricFormValues | null,
    details: VaqCascadeDetail[] | undefined,
    levels: string[] | null,
    level: number,
    result: CascadeResult = {},
  ): CascadeResult {
    if (!values || !levels?.length || !details) return result;
    const code = levels[level - 1];
    const limited = level > 1 ? { ...result, [code]: details.map(detail => detail.laborMetricChoice) } : result;
    const match = details.find(
      ({ lmCode, laborMetricChoice }) => lmCode === code && laborMetricChoice[key] === choiceOf(values[code])?.[key],
    );
    return match && level < levels.length ? walk(values, match.cascadeDetails, levels, level + 1, limited) : limited;
  };

export const cascadeChoicesByLevel = cascadeWalkBy('id');
/** For punches, whose choices are known by their codes. */
export const getCascadeDetails = cascadeWalkBy('code');

/** The limits set by the first cascade that contains the changed metric. @public */
export function findCascadeChoicesForChange(
  values: LaborMetricFormValues | null,
  changed: HeldChoice,
  cascades: VaqCascade[] | null,
  cascadeData: VaqLaborMetricData['cascadeData'] | null,
): CascadeResult {
  if (!values || !cascades || !cascadeData) return {};
  const code = Object.keys(values).find(code => choiceOf(values[code])?.id === changed.value.id) ?? '';
  return (
    cascades
      .filter(({ levels }) => levels.includes(code))
      .map(({ id, levels }) => cascadeChoicesByLevel(values, cascadeData[id], levels, 1))
      .find(result => Object.keys(result).length) ?? {}
  );
}
