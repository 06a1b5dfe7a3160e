/**
 * Type checking fails here when the browser side of an adapter stops offering what the phone side offers. Nothing of
 * this file runs.
 */
type Same<_Browser extends Phone, Phone> = true;

/**
 * Each row puts the browser module first and the phone module second, and the order matters: the
 * first must be assignable to the second. A missing export or one of an unfitting type is
 * therefore an error in that row, while additional exports on the browser side pass. `typeof
 * import` covers exported values only, so differences between exported types go unnoticed unless a
 * value uses them. For instance, `readWhole` is an arrow function on one side and a declared
 * function on the other, which match because both take a `Response` and promise the same bytes. A
 * new pair of adapters is compared only once it has a row here.
 */
export type AdaptersMatch = [
  Same<typeof import('./LockedWebView.web'), typeof import('./LockedWebView')>,
  Same<typeof import('./calendarPermission.web'), typeof import('./calendarPermission')>,
  Same<typeof import('./deviceFolders.web'), typeof import('./deviceFolders')>,
  Same<typeof import('./headlessTask.web'), typeof import('./headlessTask')>,
  Same<typeof import('./htmlPages.web'), typeof import('./htmlPages')>,
  Same<typeof import('./location.web'), typeof import('./location')>,
  Same<typeof import('./pageLayout.web'), typeof import('./pageLayout')>,
  Same<typeof import('./pdfRenderer.web'), typeof import('./pdfRenderer')>,
  Same<typeof import('./speech.web'), typeof import('./speech')>,
  Same<typeof import('./userFolder.web'), typeof import('./userFolder')>,
  Same<typeof import('./AppImage.web'), typeof import('./AppImage')>,
  Same<typeof import('./appExit.web'), typeof import('./appExit')>,
  Same<typeof import('./backHandler.web'), typeof import('./backHandler')>,
  Same<typeof import('./blur.web'), typeof import('./blur')>,
  Same<typeof import('./clipboard.web'), typeof import('./clipboard')>,
  Same<typeof import('./documentPicker.web'), typeof import('./documentPicker')>,
  Same<typeof import('./gallery.web'), typeof import('./gallery')>,
  Same<typeof import('./iconFontLoader.web'), typeof import('./iconFontLoader')>,
  Same<typeof import('./imagePicker.web'), typeof import('./imagePicker')>,
  Same<typeof import('./imageTools.web'), typeof import('./imageTools')>,
  Same<typeof import('./keyboard.web'), typeof import('./keyboard')>,
  Same<typeof import('./notifications.web'), typeof import('./notifications')>,
  Same<typeof import('./shareSheet.web'), typeof import('./shareSheet')>,
  Same<typeof import('./appState.web'), typeof import('./appState')>,
  Same<typeof import('./device.web'), typeof import('./device')>,
  Same<typeof import('./digest.web'), typeof import('./digest')>,
  Same<typeof import('./files.web'), typeof import('./files')>,
  Same<typeof import('./keyValue.web'), typeof import('./keyValue')>,
  Same<typeof import('./links.web'), typeof import('./links')>,
  Same<typeof import('./motionPreference.web'), typeof import('./motionPreference')>,
  Same<typeof import('./optionalModule.web'), typeof import('./optionalModule')>,
  Same<typeof import('./random.web'), typeof import('./random')>,
  Same<typeof import('./readWhole.web'), typeof import('./readWhole')>,
  Same<typeof import('./secureStore.web'), typeof import('./secureStore')>,
];
