using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Vrelworks.Orchado;

/// <summary>Formats JSON for display.</summary>
internal static class ReadableJson
{
    private const int MaxLength = 6000;

    /// <summary>Indents the JSON in the last line of a text, and truncates texts that are too long to read.</summary>
    public static string Format(string text)
    {
        var start = text.LastIndexOf('\n') + 1;
        if (start < text.Length && text[start] is '{' or '[')
        {
            try
            {
                text = text[..start] + JToken.Parse(text[start..]).ToString(Formatting.Indented);
            }
            catch (JsonException)
            {
                // Text that is not valid JSON is shown unchanged.
            }
        }

        return text.Length > MaxLength ? text[..MaxLength] + "\n..." : text;
    }
}
