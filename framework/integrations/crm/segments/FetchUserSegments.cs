namespace Vrelworks.Framework.Services.CRM;

public class FetchUserSegmentsRequest(string? userId) : CRMRequest(userId);

public class FetchUserSegmentsResponse : CRMResponse
{
    public List<string>? userSegments;

    public override string CreateValidationString(string sharedSecret) => Join(sharedSecret, $"{userSegments?.Count ?? 0}");
}
