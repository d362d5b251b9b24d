/** What differs from one installation to another. */
const settings = {
  /** The window of a shared link. */
  chatWindowFeatures: 'width=720,height=720',
  /** So many milliseconds may storing a card keep the user waiting. */
  busyTimeLimit: 30_000,
  /** Of the chat service's application, where the address names none. */
  applicationId: '',
  /** Shared cards may open their page as a tab. */
  sharesCardsAsTab: true,
  /** Scheme and host of the chat service's links to people. */
  contactLinkBase: 'https://teams.microsoft.com',
  /** The digital assistant in the launchpad's header. */
  assistantId: 'assistantButton',
};

export default settings;
