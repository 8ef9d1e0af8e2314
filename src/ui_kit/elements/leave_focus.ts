/** For buttons, as their `onMouseDown`: whoever is writing goes on writing, and a phone's keyboard stays. */
export const leaveFocus = (event: { preventDefault: () => void }): void => event.preventDefault();
