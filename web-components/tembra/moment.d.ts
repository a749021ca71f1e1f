// The package types only its main file; locales must come from the same build of it, or they speak to another copy.
declare module 'moment/dist/moment' {
  import moment from 'moment';
  export default moment;
}
declare module 'moment/dist/locale/*';
