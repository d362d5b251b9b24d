/** The item of the local storage, or null when there is none or storage is switched off. */
function readStorage(key: string): string | null {
  try {
    return window.localStorage.getItem(key);
  } catch {
    return null;
  }
}

export default readStorage;
