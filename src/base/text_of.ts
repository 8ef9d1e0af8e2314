import { describeError } from './describe_error.ts';

/**
 * Members that are never printed: whatever a person or a server keeps secret goes by one of these
 * names, in messages and in records alike. A test compares the list with the messages' schema.
 */
export const secretNames: ReadonlySet<string> = new Set([
  'anonKey',
  'anon_key',
  'encryptSecret',
  'encryptionSecret',
  'map',
  'openaiKey',
  'password',
  'repeatedPassword',
  'secret',
  'stabilityAiKey',
  'token',
]);

const mask = '•••';

/** The text of any value for the log: whole, except that secrets are masked and bytes counted. */
export function textOf(value: unknown): string {
  return write(value, new Set());
}

function write(value: unknown, above: Set<object>): string {
  if (typeof value === 'function') return `function ${value.name}`;
  if (typeof value !== 'object' || value === null) return String(value);
  if (value instanceof Error) return describeError(value);
  if (value instanceof Uint8Array) return `${value.length} bytes`;
  if (above.has(value)) return '…';
  above.add(value);
  try {
    if (Array.isArray(value)) return `[${value.map((one) => write(one, above)).join(', ')}]`;
    if (value instanceof Set) return `{${[...value].map((one) => write(one, above)).join(', ')}}`;
    if (value instanceof Map) {
      return `{${[...value].map(([key, one]) => member(String(key), one, above)).join(', ')}}`;
    }
    return writeRecord(value as Record<string, unknown>, above);
  } finally {
    above.delete(value);
  }
}

/** A record prints as its case or class and its members: `createRow(openRowDetail: true)`. */
function writeRecord(record: Record<string, unknown>, above: Set<object>): string {
  if (record.kind === 'success') return `Left(${write(record.value, above)})`;
  if (record.kind === 'failure') return `Right(${write(record.failure, above)})`;
  const named = ['$typeName', 'type', 'kind'].find((name) => typeof record[name] === 'string');
  const className = record.constructor?.name;
  const name = named ? String(record[named]) : className === 'Object' ? '' : (className ?? '');
  const members = Object.keys(record)
    .filter((key) => key !== named && record[key] !== undefined && typeof record[key] !== 'function')
    .map((key) => member(key, record[key], above));
  return `${name}(${members.join(', ')})`;
}

const member = (name: string, value: unknown, above: Set<object>) =>
  `${name}: ${secretNames.has(name) && value !== '' ? mask : write(value, above)}`;
