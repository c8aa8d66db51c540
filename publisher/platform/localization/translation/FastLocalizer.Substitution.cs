/*
 * Builds a message by inserting replacement values into the numbered placeholders of a string.
 * Substitute first turns all values into text, then scans the input from left to right and copies
 * the parts between placeholders to the output. Inserted text is not scanned again, so braces in
 * it stay as they are. AppendReplacement may change text that is already in the output, because
 * some languages contract the inserted word with the one before it.
 */
using System.Globalization;
using System.Text;
using Quenza.Core.QLogger;

namespace Quenza.Content.QLocalization;

public partial class FastLocalizer
{
    /// <summary>Replaces the placeholders "{0}", "{1}" and so on.</summary>
    /// <remarks>Placeholders without a replacement are kept, and an opening brace without a closing brace is removed.</remarks>
    public virtual string? Substitute(string? input, object?[]? replacements, string messageKey, string messageBundleName)
    {
        // Without replacements, the input is returned as it is, including any unmatched braces.
        if (input == null || replacements is not { Length: > 0 })
        {
            return input;
        }

        var replacementTexts = new string?[replacements.Length];
        for (var i = 0; i < replacementTexts.Length; i++)
        {
            // Each value is converted once, even if several placeholders use it or none does.
            replacementTexts[i] = GetReplacementText(replacements[i], i, input, messageKey, messageBundleName);
        }

        var output = new StringBuilder(input.Length + 16);
        var position = 0;
        var openingBrace = input.IndexOf('{');
        while (openingBrace >= 0)
        {
            output.Append(input, position, openingBrace - position);
            var closingBrace = input.IndexOf('}', openingBrace);
            if (closingBrace >= 0)
            {
                // The placeholder ends at the first closing brace. In "{a {0}", it is "a {0",
                // which is not a number, so the whole text is kept.
                var placeholder = input[(openingBrace + 1)..closingBrace].Trim();
                AppendReplacement(output, placeholder, replacementTexts, isAtStart: openingBrace == 0);
                position = closingBrace + 1;
            }
            else
            {
                // Skips only the brace itself, so "a {b" becomes "a b".
                position = openingBrace + 1;
            }

            openingBrace = input.IndexOf('{', position);
        }

        return output.Append(input, position, input.Length - position).ToString();
    }

    private string? GetReplacementText(object? replacement, int index, string input, string messageKey, string messageBundleName)
    {
        if (replacement is not LocalizerToken token)
        {
            // Numbers and dates are formatted for the locale's culture, and a null value becomes
            // empty text.
            return Convert.ToString(replacement, locale.Culture) ?? "";
        }

        var text = GetString(token, index, messageKey, messageBundleName);
        if (text == null)
        {
            Log<FastLocalizer>.WarnParams(
                "Replacement string is null for replacement i = {0}; input = '{1}'; messageKey = '{2}'; messageBundleName = '{3}'.",
                [index, input, messageKey, messageBundleName]);
        }

        return text;
    }

    /// <summary>Appends the replacement for a placeholder. Contracts it with the previous word if the language requires it.</summary>
    private void AppendReplacement(StringBuilder output, string placeholder, string?[] replacementTexts, bool isAtStart)
    {
        // The cast turns a negative index into a large number, such as -1 into 4294967295, so one
        // comparison checks both bounds.
        if (!int.TryParse(placeholder, NumberStyles.Integer, locale.Culture, out var index) || (uint)index >= replacementTexts.Length)
        {
            output.Append('{').Append(placeholder).Append('}');
            return;
        }

        var text = replacementTexts[index];
        // RemoveLastWord reads the last character, so the output must not be empty.
        if (locale.Conjugator is { } conjugate && output.Length > 0)
        {
            // The contraction replaces both words, so the previous word is removed first.
            var previousWord = RemoveLastWord(output, out var isFollowedBySpace);
            // The result has to contain the previous word and any space after it, since both are
            // gone from the output.
            text = conjugate(previousWord, text, isFollowedBySpace);
        }

        // This depends on the position in the input: in "{0} is ready", the replacement "apple"
        // becomes "Apple".
        if (isAtStart && text is { Length: > 1 })
        {
            text = char.ToUpper(text[0], locale.Culture) + text[1..];
        }

        output.Append(text);
    }

    /// <summary>Removes the last word, and any space after it, from the output. Returns the word.</summary>
    private static string RemoveLastWord(StringBuilder output, out bool isFollowedBySpace)
    {
        isFollowedBySpace = output[^1] == ' ';
        var wordEnd = isFollowedBySpace ? output.Length - 1 : output.Length;
        var wordStart = wordEnd;
        // For "go to ", wordEnd is 5 and wordStart moves back to 3, so "to" is returned and "go "
        // remains. Only spaces separate words, so punctuation stays attached.
        while (wordStart > 0 && output[wordStart - 1] != ' ')
        {
            wordStart--;
        }

        var word = output.ToString(wordStart, wordEnd - wordStart);
        output.Length = wordStart;
        return word;
    }
}
