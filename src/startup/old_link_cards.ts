import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';

// Earlier versions kept the cards of links beside the words that wait to be saved, and could leave no room there.
services.get(keyValueStorageKey).clear('linkPreview ').catch(logError);
