using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.QuenzaPallix;

public class PallixGetAssignmentsResponse : SerializableBaseObject
{
    public List<PallixAssignmentsData>? data;
}

/// <summary>The player's variant of one experiment, or why he has none.</summary>
public class PallixAssignmentsData
{
    public string? experiment;
    public string? variant;
    public PallixAssignmentsVariables? variables;

    /// <summary>Goes back with each event about this variant.</summary>
    [JsonProperty("eventPayload")]
    public string? payLoad;
    public PallixAssignmentsError? error;
}

public class PallixAssignmentsError
{
    public string? code;
    public string? message;
}

public class PallixErrorResponse : SerializableBaseObject
{
    public int errorCode;
    public string? errorMessage;

    internal static PallixErrorResponse Create(string? message) => new() { errorCode = RestConsts.RemoteCoreErrorCodes.Unknown, errorMessage = message };
}
