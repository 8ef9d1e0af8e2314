import { App } from '@capacitor/app';

/** An Android phone's "back" leads back through the pages, and out of the app from the first one. */
void App.addListener('backButton', ({ canGoBack }) => {
  if (canGoBack) history.back();
  else void App.minimizeApp();
});
