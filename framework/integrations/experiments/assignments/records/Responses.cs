using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Services.QuenzaPallix;

public class PallixGetAssignmentsResponse : SerializableBaseObject
{
    public List<PallixAssignmentsData>? data;
}

/// <summary>The player's variant of an experiment, or the error that prevented an assignment.</summary>
public class PallixAssignmentsData
{
    public string? experiment;
    public string? variant;
    public PallixAssignmentsVariables? variables;

    /// <summary>A value that must be sent back with each event about this variant.</summary>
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

    internal static PallixErrorResponse Create(string? message) => new()
    {
        errorCode = RestConsts.RemoteCoreErrorCodes.Unknown,
        errorMessage = message,
    };
}
