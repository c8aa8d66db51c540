namespace Vrelworks.Framework.Services.CRM;

public class FetchUserSegmentsRequest(string? userId) : CRMRequest(userId);

public class FetchUserSegmentsResponse : CRMResponse
{
    public List<string>? userSegments;

    public override string CreateValidationString(string sharedSecret) => CreateSignatureText(sharedSecret, $"{userSegments?.Count ?? 0}");
}
