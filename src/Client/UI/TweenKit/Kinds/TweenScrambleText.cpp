/*
 * Builds a tween that writes a given string into the text of the target's `Label`, handing on the
 * settings for markup and scrambled characters.
 */
#include "Client/UI/TweenKit/Kinds/TweenScrambleText.h"

#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(TweenScrambleText, ConfigurableTweenGroupElement, FIELD(_endValueString), FIELD(_richTextEnabled),
              FIELD(_scrambleMode), FIELD(_scrambleChars));

Tween TweenScrambleText::InstantiateTween(SceneObject& target)
{
    return Tweens::To(Tweens::TextOf(Needed<Label>(target)), _endValueString, _duration,
                      {.HasMarkup = _richTextEnabled, .Scramble = _scrambleMode, .CustomCharacters = _scrambleChars});
}
}
