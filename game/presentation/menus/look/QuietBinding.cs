using System.Text;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes a text that may shout, or have blanks to spare, as all others are written.</summary>
internal sealed class QuietBinding : ComponentBinding<Label, string>
{
    private const string Coin = "<sprite name=\"coin\">";

    protected override void OnValueChanged(string? newValue) => component.Text = Calm(newValue ?? "").Replace(Coin, $" {Coin} ", StringComparison.Ordinal);

    private static string Calm(string text)
    {
        var calm = new StringBuilder(text.Length);
        var (isInTag, hasBegun, hasBlank) = (false, false, false);
        foreach (var character in text)
        {
            if (character == ' ' && !isInTag)
            {
                hasBlank = true;
                continue;
            }

            isInTag = character == '<' || (isInTag && character != '>');
            if (isInTag || character == '>')
            {
                calm.Append(character);
                continue;
            }

            // A blank goes behind the tags that follow it, and is lost before a mark or the end of a line.
            calm.Append(hasBlank && character is not ('?' or '\n') ? " " : "");
            calm.Append(hasBegun ? char.ToLowerInvariant(character) : char.ToUpperInvariant(character));
            (hasBegun, hasBlank) = (true, false);
        }

        return calm.ToString();
    }
}
