namespace Vrelworks.Framework.Services.CRM;

/// <summary>Describes the variant of an experiment that was assigned to the player.</summary>
public class AssignmentSuccessEventArgs(string requestId, string variant, string? variableId, string? variableData) : EventArgs
{
    public string RequestId => requestId;

    public string Variant => variant;

    public string? VariableId => variableId;

    public string? VariableData => variableData;
}

/// <param name="errorCode">The publisher's error code, or null if the response contained none.</param>
public class AssignmentFailEventArgs(string requestId, string? errorCode = null) : EventArgs
{
    public string RequestId => requestId;

    public string? ErrorCode => errorCode;
}

public class OfferRequestSuccessEventArgs(string requestId, List<CRMOffer> offers) : EventArgs
{
    public string RequestId => requestId;

    public List<CRMOffer> Offers => offers;
}

/// <param name="errorCode">The publisher's error code, or null if the response contained none.</param>
public class OfferRequestFailEventArgs(string requestId, string? errorCode = null) : EventArgs
{
    public string RequestId => requestId;

    public string? ErrorCode => errorCode;
}
