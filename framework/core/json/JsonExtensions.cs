using Newtonsoft.Json;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Json;

/// <summary>JSON that answers null or a default instead of failing, and logs why without quoting what it read.</summary>
public static class JsonExtensions
{
    /// <summary>Deeper nesting than this is refused.</summary>
    public const int MaxDepth = 64;

    private static readonly Logger Logger = Logger.Factory.Create(typeof(JsonExtensions));
    private static readonly JsonSerializerSettings Reading = new() { MaxDepth = MaxDepth };

    public static string? Serialize<T>(this T data) => Serialize(data, Logger);

    public static T? Deserialize<T>(this string? data)
    {
        try
        {
            return JsonConvert.DeserializeObject<T>(data!, Reading);
        }
        catch (Exception e)
        {
            Logger.Error("Unable to deserialize json string {0}", Describe(e));
            return default;
        }
    }

    /// <summary>What went wrong and where. The reader's own message quotes the text, which may hold secrets.</summary>
    public static string Describe(Exception error) => error switch
    {
        JsonReaderException e => Describe(e, e.Path, e.LineNumber, e.LinePosition),
        JsonSerializationException e => Describe(e, e.Path, e.LineNumber, e.LinePosition),
        _ => error.GetType().Name,
    };

    internal static string? Serialize(object? data, Logger logger)
    {
        try
        {
            return JsonConvert.SerializeObject(data);
        }
        catch (Exception e)
        {
            logger.Error("Unable to serialize object type {0}", data?.GetType().FullName, e);
            return null;
        }
    }

    private static string Describe(Exception error, string? path, int line, int position) =>
        $"{error.GetType().Name} at '{path}', line {line}, position {position}";

    /// <summary>Fills an object from one JSON object; members that the text leaves out keep their values.</summary>
    internal static void Populate(string? json, object target)
    {
        if (string.IsNullOrWhiteSpace(json) || json.AsSpan().TrimStart()[0] != '{')
        {
            throw new JsonSerializationException("The text is not a JSON object.");
        }

        JsonConvert.PopulateObject(json, target, Reading);
    }
}
