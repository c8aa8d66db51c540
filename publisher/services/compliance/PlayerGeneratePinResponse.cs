/*
 * Holds the app, the player and the PIN that the compliance service returns, and converts them
 * from and to JSON. Parse begins with an empty object and fills in a property for a known key, so
 * a member missing from the JSON keeps its default value. ComplianceService passes the reader in
 * and then rejects a response whose PIN is null or empty. ToJson writes the same three keys, and
 * ToString returns that JSON.
 */
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Qdk.Dodarido.Dedididaza.Impl;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza;

/// <summary>A new PIN. It must not be logged, because it allows anyone to sign in as the player.</summary>
public sealed record PlayerGeneratePinResponse
{
    public const string JsonKeyAppId = "app_id";
    public const string JsonKeyPlayerId = "player_id";
    public const string JsonKeyPin = "pin";

    public PlayerGeneratePinResponse()
    {
    }

    public PlayerGeneratePinResponse(int appId, Pid playerId, string? pin)
    {
        AppId = appId;
        PlayerId = playerId;
        Pin = pin;
    }

    public int AppId { get; set; }

    public Pid PlayerId { get; set; }

    public string? Pin { get; set; }

    public static PlayerGeneratePinResponse? Parse(string text) => Parse(new JsonReader(text));

    /// <summary>Reads a response. Returns null if the JSON value is null.</summary>
    public static PlayerGeneratePinResponse? Parse(JsonReader reader)
    {
        if (!reader.ReadObjectStart())
        {
            return null;
        }

        var response = new PlayerGeneratePinResponse();
        while (reader.ReadKey()?.ToString() is { } key)
        {
            switch (key)
            {
                case JsonKeyAppId:
                    // An app_id that is null and one that is missing both end up as 0.
                    response.AppId = reader.ReadInt() ?? 0;
                    break;
                case JsonKeyPlayerId:
                    response.PlayerId = reader.ReadLong() is { } id ? new Pid(id) : default;
                    break;
                case JsonKeyPin:
                    response.Pin = reader.ReadString()?.ToString();
                    break;
                default:
                    // The value has to be read even though it is only logged, because the reader
                    // must pass it to reach the next key.
                    Log<ComplianceService>.Info(
                        "Unknown key '{0}' in parsing PlayerGeneratePinResponse with value '{1}'",
                        key,
                        BodyMasker.MaskMember(key, reader.ReadObject()));
                    break;
            }
        }

        return response;
    }

    public JsonFragment ToJson(bool prettyPrint) => ToJson(new JsonFragment(prettyPrint));

    public JsonFragment ToJson(JsonFragment json)
    {
        json.ObjectBegin();
        json.Put(JsonKeyAppId, AppId);
        json.Put(JsonKeyPlayerId, PlayerId.Value);
        json.Put(JsonKeyPin, Pin);
        json.ObjectEnd();
        return json;
    }

    /// <summary>
    /// This replaces the text a record would generate. It contains the PIN, so the rule against
    /// logging covers it as well.
    /// </summary>
    public override string ToString() => ToString(false);

    public string ToString(bool prettyPrint) => ToJson(prettyPrint).ToString();
}
