using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The IDs of players on all networks. Malformed IDs are omitted. A player without any valid ID stays in the list.</summary>
public class QPostQidsMapResponse : QApiBaseResponse
{
    private static readonly Logger Logger = Logger.Factory.Create<QPostQidsMapResponse>();

    [JsonIgnore]
    public List<UserIdMap>? UserIdMap { get; private set; }

    public override bool PopulateFromJson(string? json)
    {
        try
        {
            UserIdMap = [.. JObject.Parse(json ?? "").Properties().Select(ParseUser)];
        }
        catch (JsonException e)
        {
            Logger.Error("Json deserialization failed with an exception.", e);
            return false;
        }

        if (UserIdMap.Count == 0)
        {
            UserIdMap = null;
            Logger.Error("Json data is empty.");
        }

        return UserIdMap != null;
    }

    /// <summary>Returns the IDs as a string, for debugging.</summary>
    public string DumpExport()
    {
        List<string> lines = [" -- Begin QPostQidsMapResponse Dump -- "];
        if (UserIdMap == null)
        {
            lines.Add("     No data    ");
        }

        foreach (var user in UserIdMap ?? [])
        {
            lines.Add($"    UserId={user.UserId} {{");
            foreach (var network in user.NetworkIdMap ?? [])
            {
                lines.Add($"        NetworkId={network.NetworkId} Id={network.Id}");
            }

            lines.Add("    }");
        }

        lines.Add(" -- End of QPostQidsMapResponse Dump -- ");
        return string.Join('\n', lines);
    }

    /// <summary>Parses the IDs of one player from a JSON object that maps network IDs to the player's IDs on these networks.</summary>
    private static UserIdMap ParseUser(JProperty user)
    {
        if (user.Value is not JObject networks)
        {
            Logger.Error(
                "Json data format cannot handle this implementation. It should be NetworkId -> ID mapped Json Object: {0}",
                user.ToString(Formatting.None));
            return new UserIdMap(user.Name, null);
        }

        List<NetworkIdMap>? ids = null;
        foreach (var network in networks.Properties())
        {
            if (network.Value is JValue { Value: string id })
            {
                ids ??= [];
                ids.Add(new NetworkIdMap(network.Name, id));
            }
            else
            {
                Logger.Error(
                    "Json data format cannot handle this implementation. It should be NetworkId (string) -> ID (string) mapped Json Object: {0}",
                    user.ToString(Formatting.None));
            }
        }

        return new UserIdMap(user.Name, ids);
    }
}

/// <summary>The IDs of a player on other networks.</summary>
public sealed record UserIdMap(string UserId, List<NetworkIdMap>? NetworkIdMap);

/// <summary>The ID of a player on one network.</summary>
public sealed record NetworkIdMap(string NetworkId, string Id);
