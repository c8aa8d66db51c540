using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Services.Instruments;

public class GetPublicIpResponse : RestBaseResponse
{
    public string? ipAddress;

    public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{ipAddress}-{sharedSecret}";
}

public class GetPublicIpAndLocationResponse : RestBaseResponse
{
    public string? ipAddress;
    public string? country;
    public string? city;
    public string? location;

    public override string CreateValidationString(string sharedSecret) =>
        $"{responseTimestamp}-{ipAddress}-{country}-{city}-{location}-{sharedSecret}";
}

public class GetServerTimestampResponse : RestBaseResponse
{
    public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{sharedSecret}";
}
