using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Vrelworks.Orchado;

/// <summary>Makes JSON pleasant to read.</summary>
internal static class ReadableJson
{
    private const int Longest = 6000;

    /// <summary>Breaks the JSON at the end of a text into lines, and cuts what is too long to be read.</summary>
    public static string Of(string text)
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
                // It is shown as it came.
            }
        }

        return text.Length > Longest ? text[..Longest] + "\n..." : text;
    }
}
