/** A person, as the launchpad's directory knows them. */
export interface ContactProfile {
  /** Empty where the chat service does not know the person. */
  mail?: string;
  name?: string;
  activity?: string;
  isoutofoffice?: boolean;
  calendar?: unknown;
  [member: string]: unknown;
}

/**
 * The directory of people. This page has none; a launchpad that has one replaces these operations.
 */
const contactDirectory = {
  async fetchServiceStatus(): Promise<{ value?: { FetchContacts?: string }[] }> {
    return { value: [] };
  },

  async fetchContact(_email: string): Promise<ContactProfile> {
    return {};
  },

  async fetchContactCalendar(_email: string): Promise<unknown> {
    return undefined;
  },
};

export default contactDirectory;
