import areas from 'china-area-data';
import { pinyin } from 'pinyin-pro';

export interface Place {
  /** Area code of a city or district, as a home keeps it. */
  code: string;
  name: string;
  parts: Place[];
}

export type Language = 'en' | 'zh';

/** Where the official list puts places together that share nothing but their rank. */
const MERE_GROUP = /^(市辖区|县|.*直辖县级行政区划)$/;

const DEVELOPMENT_ZONE = /(开发|示范|实验|管理|园)区$/;

/** Provinces whose English name is no plain transcription. */
const ENGLISH: Record<string, string> = {
  陕西省: 'Shaanxi',
  内蒙古自治区: 'Inner Mongolia',
  西藏自治区: 'Tibet',
  新疆维吾尔自治区: 'Xinjiang',
  香港特别行政区: 'Hong Kong',
  澳门特别行政区: 'Macao',
};
const PEOPLES =
  /(蒙古|回|藏|维吾尔|苗|彝|壮|布依|朝鲜|满|侗|瑶|白|土家|哈尼|哈萨克|傣|黎|傈僳|佤|畲|拉祜|水|东乡|纳西|景颇|柯尔克孜|土|达斡尔|仫佬|羌|布朗|撒拉|毛南|仡佬|锡伯|普米|塔吉克|怒|鄂温克|保安|裕固|独龙|鄂伦春|各)族/g;
const RANK = /(?<=..)(特别行政区|自治区|自治州|自治县|地区|新区|省|市|区|區|县|盟|旗)$/;

const trees: Partial<Record<Language, Place[]>> = {};

/** Provinces, their cities and the districts of these. */
export function provinces(language: Language): Place[] {
  trees[language] ??= below('86').map(([code, official]) => ({
    code,
    name: nameIn(language, official),
    parts: citiesOf(code, official, language),
  }));
  return trees[language];
}

/** The names that a home's area code stands for. */
export function placeNames(areaCode: string, language: Language): object {
  for (const province of areaCode ? provinces(language) : []) {
    for (const city of province.parts) {
      const district = city.parts.find(({ code }) => code === areaCode);
      if (city.code !== areaCode && !district) continue;
      const homeDistrict = district?.name ?? '';
      return { homeProvince: province.name, homeCity: city.name, homeDistrict };
    }
  }
  return { homeProvince: '', homeCity: '', homeDistrict: '' };
}

function citiesOf(provinceCode: string, province: string, language: Language): Place[] {
  const place = ([code, official]: [string, string]): Place => ({
    code,
    name: nameIn(language, official),
    parts: below(code)
      .filter(([, name]) => !MERE_GROUP.test(name) && !DEVELOPMENT_ZONE.test(name))
      .map(([part, name]) => ({ code: part, name: nameIn(language, name), parts: [] })),
  });
  const cities = below(provinceCode);
  // A city with the rank of a province is its own only city.
  if (!cities.length || province.endsWith('市')) {
    const parts = cities.flatMap(([code]) => below(code)).map(place);
    return [{ code: provinceCode, name: nameIn(language, province), parts }];
  }
  return cities.flatMap((city) => (MERE_GROUP.test(city[1]) ? below(city[0]) : [city]).map(place));
}

function below(code: string): [string, string][] {
  return Object.entries(areas[code] ?? {});
}

function nameIn(language: Language, official: string): string {
  if (language === 'zh') return official;
  if (ENGLISH[official]) return ENGLISH[official];
  const bare = official.replace(PEOPLES, '').replace(RANK, '');
  const spoken = pinyin(bare, { toneType: 'none', type: 'array', v: true }).join('');
  return spoken.charAt(0).toUpperCase() + spoken.slice(1);
}
