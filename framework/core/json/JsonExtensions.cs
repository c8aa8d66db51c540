using Newtonsoft.Json;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Json;

/// <summary>
/// Serializes and deserializes JSON. If this fails, the error is logged without the data, and the result is null or the default value.
/// </summary>
public static class JsonExtensions
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(JsonExtensions));

    public static string? Serialize<T>(this T data) => Serialize(data, Logger);

    public static T? Deserialize<T>(this string? data)
    {
        try
        {
            return Nexo.RecordJson.Read<T>(data!);
        }
        catch (Exception e)
        {
            Logger.Error("Unable to deserialize json string {0}", e.Message);
            return default;
        }
    }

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
}
