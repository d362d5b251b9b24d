/** Texts that the CLDR data has not. */

/** Language (or locale) → text of a calendar week, wide and narrow. */
export const calendarWeeks: Record<string, [wide: string, narrow: string]> = {
  ar: ['الأسبوع التقويمي {0}', 'الأسبوع {0}'],
  bg: ['Календарна седмица {0}', 'Седм. {0}'],
  ca: ['Setmana natural {0}', 'Setm. {0}'],
  cnr: ['Kalendarska nedjelja {0}', 'KN {0}'],
  cs: ['Kalendářní týden {0}', 'KT {0}'],
  cy: ['Wythnos galendr {0}', 'Wythnos {0}'],
  da: ['Kalenderuge {0}', 'Uge {0}'],
  de: ['Kalenderwoche {0}', 'KW {0}'],
  el: ['Ημερολογιακή εβδομάδα {0}', 'Εβδ. {0}'],
  en: ['Calendar Week {0}', 'CW {0}'],
  es: ['Semana natural {0}', 'Sem. {0}'],
  et: ['Kalendrinädal {0}', 'Näd. {0}'],
  fa: ['هفته تقویمی {0}', 'هفته {0}'],
  fi: ['Kalenteriviikko {0}', 'Vko {0}'],
  fr: ['Semaine calendaire {0}', 'Sem. {0}'],
  he: ['שבוע קלנדרי {0}', 'שבוע {0}'],
  hi: ['कैलेंडर सप्ताह {0}', 'सप्ताह {0}'],
  hr: ['Kalendarski tjedan {0}', 'KT {0}'],
  hu: ['{0}. naptári hét', '{0}. hét'],
  id: ['Minggu Kalender {0}', 'Minggu {0}'],
  it: ['Settimana di calendario {0}', 'Sett. {0}'],
  ja: ['第{0}週', '{0}週'],
  kk: ['{0}-күнтізбелік апта', '{0}-апта'],
  ko: ['{0}주차', '{0}주'],
  lt: ['{0} kalendorinė savaitė', '{0} sav.'],
  lv: ['{0}. kalendārā nedēļa', '{0}. ned.'],
  mk: ['Календарска недела {0}', 'КН {0}'],
  ms: ['Minggu Kalendar {0}', 'Minggu {0}'],
  nb: ['Kalenderuke {0}', 'Uke {0}'],
  nl: ['Kalenderweek {0}', 'Week {0}'],
  pl: ['Tydzień kalendarzowy {0}', 'Tydz. {0}'],
  pt: ['Semana do calendário {0}', 'Sem. {0}'],
  ro: ['Săptămâna calendaristică {0}', 'Săpt. {0}'],
  ru: ['Календарная неделя {0}', 'Нед. {0}'],
  sk: ['Kalendárny týždeň {0}', 'KT {0}'],
  sl: ['Koledarski teden {0}', 'KT {0}'],
  sr: ['Календарска недеља {0}', 'КН {0}'],
  sr_Latn: ['Kalendarska nedelja {0}', 'KN {0}'],
  sv: ['Kalendervecka {0}', 'V. {0}'],
  th: ['สัปดาห์ที่ {0}', 'สัปดาห์ {0}'],
  tr: ['Takvim haftası {0}', 'Hafta {0}'],
  uk: ['Календарний тиждень {0}', 'Тижд. {0}'],
  vi: ['Tuần lịch {0}', 'Tuần {0}'],
  zh: ['第 {0} 周', '{0} 周'],
  zh_HK: ['第 {0} 週', '{0} 週'],
  zh_TW: ['第 {0} 週', '{0} 週'],
};

/** Indian short forms by power of ten: rupees are counted in lakhs (10⁵) and crores (10⁷). */
export const indianShortForms: Record<string, Record<string, string>> = {
  en_IN: indianForms('K', 'L', 'Cr'),
  hi: indianForms('\u00a0हज़ार', '\u00a0लाख', '\u00a0क॰'),
};

/**
 * Each text is a pattern whose zeros are the digits shown before the suffix, so their number must
 * fit the key: 100000000 is 10 crores, hence two zeros, and a value of 120000000 reads "12Cr" in
 * en_IN. The suffix follows the digits directly, so a language that wants a space passes it with
 * the word, as Hindi does with its no-break spaces. As a function declaration it is hoisted, which
 * lets the constant above call it while the module loads.
 */
function indianForms(thousand: string, lakh: string, crore: string): Record<string, string> {
  // Crores go on up to five digits, as 100000000000 is 10000 crores. From 1000000000000 on the
  // count is in lakhs of crores (10⁵ · 10⁷ = 10¹²), so the digits start again at one and both
  // suffixes are joined, as "0LCr". There is one text for each power, without plural categories.
  return {
    1000: `0${thousand}`,
    10000: `00${thousand}`,
    100000: `0${lakh}`,
    1000000: `00${lakh}`,
    10000000: `0${crore}`,
    100000000: `00${crore}`,
    1000000000: `000${crore}`,
    10000000000: `0000${crore}`,
    100000000000: `00000${crore}`,
    1000000000000: `0${lakh}${crore}`,
    10000000000000: `00${lakh}${crore}`,
    100000000000000: `000${lakh}${crore}`,
  };
}

/** Abbreviated month names that people also type in another form. */
export const monthAlternatives: Record<string, string[]> = { Sept: ['Sept', 'Sep'] };
