using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Base class for data about a player that is sent to the publisher, which encrypts some of the fields before storing them.
/// </summary>
/// <param name="encryptedFields">The JSON names of the fields to encrypt.</param>
public abstract class QLogEncryptAssociateRequestData(string key, string clientId, long clientDeviceTs, params string[] encryptedFields)
    : URBaseObject
{
    [JsonProperty("encryptFields")]
    public IReadOnlyList<string> EncryptedFields => encryptedFields;

    [JsonProperty("key")]
    public string Key => key;

    [JsonProperty("clientId")]
    public string ClientId => clientId;

    [JsonProperty("clientDeviceTs")]
    public long ClientDeviceTs => clientDeviceTs;
}

public class QLogEncryptAssociateRequestPhoneNumberData(string value, string? kingdom, string clientId, long clientDeviceTs)
    : QLogEncryptAssociateRequestData("phone_number_info", clientId, clientDeviceTs, "value")
{
    [JsonProperty("value")]
    public string Value => value;

    [JsonProperty("kingdom")]
    public string? Kingdom => kingdom;
}

public class QLogEncryptAssociateRequestVipConsentData(string? kingdom, string clazz, string? genus, string clientId, long clientDeviceTs)
    : QLogEncryptAssociateRequestData("vip_consent_dialogue", clientId, clientDeviceTs, "value4")
{
    [JsonProperty("value")]
    public string Value => "1";

    [JsonProperty("kingdom")]
    public string? Kingdom => kingdom;

    [JsonProperty("class")]
    public string Clazz => clazz;

    [JsonProperty("genus")]
    public string? Genus => genus;

    [JsonProperty("value4")]
    public string Value4 => "1";
}

/// <summary>A response that consists of "true" if the publisher has accepted the data.</summary>
public class QPostTrackLogEncryptAssociateResponse : QApiBaseResponse
{
    [JsonIgnore]
    public bool Success { get; private set; }

    public override bool PopulateFromJson(string? json)
    {
        Success = "true".Equals(json?.Trim(), StringComparison.OrdinalIgnoreCase);
        return true;
    }
}
