/** The locales that the runtime ships → the name under which the CLDR packages know them. */
export const locales: Record<string, string> = {
  ...sameName(`ar ar_EG ar_SA bg ca cs cy da de de_AT de_CH el el_CY en en_AU en_GB en_HK en_IE en_IN
    en_NZ en_PG en_SG en_ZA es es_AR es_BO es_CL es_CO es_MX es_PE es_UY es_VE et fa fi fr fr_BE
    fr_CA fr_CH fr_LU he hi hr hu id it it_CH ja kk ko lt lv mk ms nl nl_BE pl pt pt_PT ro ru ru_UA
    sk sl sr sr_Latn sv th tr uk vi`),
  cnr: 'sr-Latn-ME',
  nb: 'no',
  zh_CN: 'zh',
  zh_HK: 'zh-Hant-HK',
  zh_SG: 'zh-Hans-SG',
  zh_TW: 'zh-Hant',
};

function sameName(ids: string): Record<string, string> {
  return Object.fromEntries(ids.split(/\s+/).map((id) => [id, id.replace('_', '-')]));
}
