/** Opens the URL in a window that knows nothing about this page. */
function openWindow(url: string, name?: string): Window | null {
  return window.open(url, name, 'noopener,noreferrer');
}

export default openWindow;
