/** Opens the app anew when the files of the running one have been replaced; false where the app and its files are one. */
export const reopenIfReplaced = async () => false;
