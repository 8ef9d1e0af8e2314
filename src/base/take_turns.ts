/**
 * A queue: each work that it is given begins when the one before it has ended, and finds what that has left. One that
 * fails tells its caller and holds up nobody else.
 */
export function takeTurns(): <Value>(work: () => Promise<Value>) => Promise<Value> {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const done = last.then(work);
    last = done.catch(() => {});
    return done;
  };
}
