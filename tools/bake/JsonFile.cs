using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Bake;

/// <summary>Reads JSON files that people edit, and reports their mistakes with the line.</summary>
internal static partial class JsonFile
{
    /// <exception cref="AssetException">The file is not valid JSON, or an object contains the same name twice.</exception>
    public static JsonDocument Read(string path)
    {
        // Reading the file as text removes the byte order mark that some editors add.
        var json = Encoding.UTF8.GetBytes(File.ReadAllText(path));
        try
        {
            VerifyNamesAreUnique(path, json);
            return JsonDocument.Parse(json);
        }
        catch (JsonException e)
        {
            throw new AssetException(path, ParserDetails().Replace(e.Message, ""), (int)(e.LineNumber ?? 0) + 1);
        }
    }

    /// <summary>
    /// Throws if an object contains the same name twice, for example because an entry was copied but its ID was not changed. The program
    /// would silently ignore the first of the two entries.
    /// </summary>
    private static void VerifyNamesAreUnique(string path, byte[] json)
    {
        var openObjects = new Stack<HashSet<string>>();
        var reader = new Utf8JsonReader(json);
        while (reader.Read())
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.StartObject:
                    openObjects.Push([]);
                    break;
                case JsonTokenType.EndObject:
                    openObjects.Pop();
                    break;
                case JsonTokenType.PropertyName when !openObjects.Peek().Add(reader.GetString()!):
                    var line = json.AsSpan(0, (int)reader.TokenStartIndex).Count((byte)'\n') + 1;
                    throw new AssetException(path, $"'{reader.GetString()}' is defined twice", line);
            }
        }
    }

    /// <summary>Matches the end of the parser's error messages, which is of no use to the author of the file.</summary>
    [GeneratedRegex(" (Change the reader options|LineNumber:).*")]
    private static partial Regex ParserDetails();
}
