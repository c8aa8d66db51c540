using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Vrelworks.Orchado;

/// <summary>Formats JSON for display.</summary>
internal static class ReadableJson
{
    private const int MaxLength = 6000;

    /// <summary>
    /// Indents the JSON in the last line of a message, such as the body of a request. Truncates the result if it is too long to read.
    /// </summary>
    public static string Format(string text)
    {
        var jsonStart = text.LastIndexOf('\n') + 1;
        var isJson = jsonStart < text.Length && text[jsonStart] is '{' or '[';
        var formatted = isJson ? text[..jsonStart] + Indent(text[jsonStart..]) : text;
        return formatted.Length > MaxLength ? formatted[..MaxLength] + "\n..." : formatted;
    }

    private static string Indent(string json)
    {
        try
        {
            return JToken.Parse(json).ToString(Formatting.Indented);
        }
        catch (JsonException)
        {
            // Invalid JSON is shown unchanged.
            return json;
        }
    }
}
