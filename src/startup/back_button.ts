import { App } from '@capacitor/app';
import { canPop, pop } from '~/ui_kit/stack/navigation.ts';

/**
 * An Android phone's "back" closes what was opened last, and leaves the app from its first page. The plugin's
 * own word on whether there is a way back leaves out what opened without a tap, such as a question at the start.
 */
void App.addListener('backButton', () => {
  if (canPop()) void pop();
  else void App.minimizeApp();
});
