using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Contains an authentication token. The response is not signed.</summary>
public class AuthenticateResponse : RestBaseResponse
{
    public string? token;

    public override string CreateValidationString(string sharedSecret) => "";
}

/// <summary>
/// Contains the player's Apple identifiers before and after the transfer of the game to another publisher. The signature includes all of
/// them.
/// </summary>
public abstract class TransfersResponse : RestBaseResponse
{
    public List<SIWATransfer> transfers = [];

    public override string CreateValidationString(string sharedSecret)
    {
        var values = (transfers ?? []).SelectMany(static transfer => new[] { transfer?.oldSIWAId, transfer?.newSIWAId, transfer?.status });
        return string.Join('-', [$"{responseTimestamp}", .. values, sharedSecret]);
    }
}

public class GetSIWATransfersResponse : TransfersResponse;

public class CompleteSIWATransfersResponse : TransfersResponse;

/// <summary>The player's Apple identifiers before and after the transfer of the game to another publisher.</summary>
public class SIWATransfer
{
    public string? oldSIWAId;
    public string? newSIWAId;

    /// <summary>
    /// The status of the transfer, which is a value of <see cref="AppleSignInServiceConsts.PublisherMigration.SIWATransferStatus"/>.
    /// </summary>
    public string? status;
}

public class SIWATransferEventArgs(List<SIWATransfer> transfers) : EventArgs
{
    public List<SIWATransfer> Transfers { get; } = transfers;
}

/// <summary>The claims that the game reads from an authentication token.</summary>
public class JwtPayload
{
    /// <summary>When the token expires, in Unix seconds.</summary>
    public long Exp { get; set; }
}
