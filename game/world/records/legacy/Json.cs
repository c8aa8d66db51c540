/*
 * Passes JSON conversion in both directions straight on to Nexo.RecordJson.
 */
namespace Vrelworks.Prototype.Util;

public static class Json
{
    public static string Serialize(object? value) => Nexo.RecordJson.Write(value);

    public static T? Deserialize<T>(string text) => Nexo.RecordJson.Read<T>(text);
}
