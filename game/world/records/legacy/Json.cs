namespace Vrelworks.Prototype.Util;

public static class Json
{
    public static string Serialize(object? value) => Nexo.Json.Write(value);

    public static T? Deserialize<T>(string text) => Nexo.Json.Read<T>(text);
}
