/** What makes dates that are read in the application's time zone. */
export interface DateFactory {
  getInstance(date: Date | number | string): Date;
}

/** Settings that hold for all charts of the process; `config.globalSetting` is their public face. */
const globalSettings = new Map<string, unknown>([['treatAsMobile', 'auto']]);

export default globalSettings;
