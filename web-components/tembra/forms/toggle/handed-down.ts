/** Passes a group's boolean property on to its rows. Rows that set it themselves keep it when the group clears it. */
export class HandedDown<R extends { [name in P]?: boolean }, P extends string> {
  private readonly taken = new WeakSet<R>();

  constructor(private readonly property: P) {}

  apply(rows: readonly R[], isOn: boolean | undefined): void {
    for (const row of rows) {
      const record = row as Record<string, boolean>;
      if (isOn && !record[this.property]) {
        record[this.property] = true;
        this.taken.add(row);
      } else if (!isOn && this.taken.delete(row)) {
        record[this.property] = false;
      }
    }
  }
}
