/** One measured figure. With a limit, the report says whether it is kept. */
export interface Measurement {
  readonly name: string;
  readonly value: number;
  readonly unit: string;
  /** The most that we accept; absent for figures that only stand beside others. */
  readonly limit?: number;
}

/** The middle of the measured values, which a single slow round doesn't move. */
export function median(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}
