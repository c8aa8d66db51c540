using System.Text.Json.Nodes;

namespace Nexo.Tests;

/// <summary>Compares stored JSON with the JSON that the current code writes after reading it.</summary>
internal static class StoredJson
{
    /// <summary>Returns the paths of stored values that are missing or different in the written JSON. Ignores additional members.</summary>
    public static string[] FindLostValues(string storedJson, string writtenJson) =>
        [.. FindLostValues(JsonNode.Parse(storedJson), JsonNode.Parse(writtenJson))];

    private static IEnumerable<string> FindLostValues(JsonNode? stored, JsonNode? written) => stored switch
    {
        JsonObject members => members.SelectMany(member => FindLostValues(member.Value, (written as JsonObject)?[member.Key])),
        JsonArray items => items.SelectMany((item, index) => FindLostValues(item, (written as JsonArray)?.ElementAtOrDefault(index))),
        _ => JsonNode.DeepEquals(stored, written) ? [] : [stored!.GetPath()],
    };
}
