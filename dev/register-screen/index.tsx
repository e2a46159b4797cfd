import '../../src/app/entry';
