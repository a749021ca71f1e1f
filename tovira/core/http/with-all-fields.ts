/**
 * For an object in which all fields of a record are listed. It has to name the optional ones, too, even without a value,
 * so the compiler reports a new field that is missing there.
 */
export type WithAllFields<Fields> = { [Name in keyof Required<Fields>]: Fields[Name] };
