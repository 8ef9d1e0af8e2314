/** An error's kind and place, for the log. Its message is left out, as it may quote what somebody has written. */
export function describeError(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  const { name, message, stack = '' } = error;
  // Some browsers put the message in front of the places.
  const begin = stack.indexOf(message);
  return `${name} ${begin < 0 ? stack : stack.slice(begin + message.length)}`;
}
