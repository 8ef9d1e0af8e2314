import { Capacitor } from '@capacitor/core';

/** Whether the app runs packed as a phone app rather than in a browser. */
export const isPackaged = (): boolean => Capacitor.isNativePlatform();
