import type { DeleteOperation, Operation } from './operation.ts';
import { type Path, pathParent } from './path.ts';

/**
 * The operations of one transaction are all written for the document as it was before it. This is
 * what leads their paths to where things stand once the operations before them are done.
 */

/** `path` after `distance` siblings have come (or gone, when negative) at `at`. */
function transformPath(at: Path, path: Path, distance: number): Path {
  const level = at.length - 1;
  if (!isBesideOrBelow(at, path) || path[level]! < at[level]!) return path;
  return path.with(level, path[level]! + distance);
}

/** Where the node at the path stands after the operation; null when that has deleted it. */
export function mapPath(path: Path, operation: Operation): Path | null {
  if (operation.op === 'update') return path;
  if (operation.op === 'insert') return transformPath(operation.path, path, operation.nodes.length);
  return isDeletedBy(operation, path) ? null : transformPath(operation.path, path, -operation.nodes.length);
}

/**
 * An operation as it must read after an earlier one: none when its node is gone, two when new nodes
 * now stand amid those that it deletes.
 */
export function mapOperation(operation: Operation, earlier: Operation): Operation[] {
  if (operation.op === 'delete') return mapDelete(operation, earlier);
  const path = operation.op === 'insert' ? mapGap(operation.path, earlier) : mapPath(operation.path, earlier);
  return path ? [{ ...operation, path }] : [];
}

/** Where a new node goes: into the gap that a deletion has left, when its place was there. */
function mapGap(path: Path, earlier: Operation): Path | null {
  const inRange =
    earlier.op === 'delete' && path.length === earlier.path.length && isDeletedBy(earlier, path);
  return inRange ? earlier.path : mapPath(path, earlier);
}

function mapDelete(operation: DeleteOperation, earlier: Operation): Operation[] {
  const { path, nodes } = operation;
  if (earlier.op === 'update') return [operation];
  const first = path.at(-1)!;
  const pathOf = (index: number): Path => [...pathParent(path), index];
  const besides = path.length === earlier.path.length && isBesideOrBelow(earlier.path, path);

  if (besides && earlier.op === 'delete') {
    const left = nodes.filter((_, offset) => !isDeletedBy(earlier, pathOf(first + offset)));
    return left.length > 0 ? [{ ...operation, path: mapGap(path, earlier)!, nodes: left }] : [];
  }
  const split = besides ? earlier.path.at(-1)! - first : 0;
  if (split > 0 && split < nodes.length) {
    // The part behind goes first, so that the path of the part in front still holds.
    const behind = {
      ...operation,
      path: pathOf(first + split + earlier.nodes.length),
      nodes: nodes.slice(split),
    };
    return [behind, { ...operation, nodes: nodes.slice(0, split) }];
  }
  const mapped = mapPath(path, earlier);
  return mapped ? [{ ...operation, path: mapped }] : [];
}

/** Whether the path leads to a sibling of the node at `at`, to that node itself, or below either. */
const isBesideOrBelow = (at: Path, path: Path): boolean =>
  at.length > 0 &&
  path.length >= at.length &&
  at.every((index, level) => level === at.length - 1 || index === path[level]);

function isDeletedBy({ path: at, nodes }: DeleteOperation, path: Path): boolean {
  const level = at.length - 1;
  const distance = path[level]! - at[level]!;
  return isBesideOrBelow(at, path) && distance >= 0 && distance < nodes.length;
}
