/*
 * Ties a stored document's fields to their names in serialized text.
 */
#include "Shared/Link/StoredObject.h"

namespace Game
{
DESCRIBE(StoredObject, FIELD_AS(Collection, "collection"), FIELD_AS(Key, "key"), FIELD_AS(UserId, "user_id"),
         FIELD_AS(Value, "value"));
}
