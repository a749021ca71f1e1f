import { registerLocaleData } from '@angular/common';
import da from '@angular/common/locales/da';
import de from '@angular/common/locales/de';
import en from '@angular/common/locales/en';
import enCA from '@angular/common/locales/en-CA';
import enGB from '@angular/common/locales/en-GB';
import es from '@angular/common/locales/es';
import esMX from '@angular/common/locales/es-MX';
import esPR from '@angular/common/locales/es-PR';
import esUS from '@angular/common/locales/es-US';
import fil from '@angular/common/locales/fil';
import fr from '@angular/common/locales/fr';
import frCA from '@angular/common/locales/fr-CA';
import it from '@angular/common/locales/it';
import ms from '@angular/common/locales/ms';
import nl from '@angular/common/locales/nl';
import pt from '@angular/common/locales/pt';
import sv from '@angular/common/locales/sv';
import { supportedLanguages, type FormatDataName, type SupportedLanguage } from './supported-languages';

/** The date and number formats of Angular's locales. */
const formatData: Record<FormatDataName, unknown> = {
  da,
  de,
  en,
  'en-CA': enCA,
  'en-GB': enGB,
  es,
  'es-MX': esMX,
  'es-PR': esPR,
  'es-US': esUS,
  fil,
  fr,
  'fr-CA': frCA,
  it,
  ms,
  nl,
  pt,
  sv,
};

export const formatDataOf = (language: SupportedLanguage): unknown => formatData[supportedLanguages[language]];

/**
 * Registers the date and number formats of all supported languages. Call it before you pass a language code to Angular.
 * The apps' start doesn't, to load the formats later.
 */
export function registerFormatData(): void {
  for (const language of Object.keys(supportedLanguages) as SupportedLanguage[]) {
    registerLocaleData(formatDataOf(language), language);
  }
}
