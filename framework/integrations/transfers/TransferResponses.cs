using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Brings a token. It is not signed.</summary>
public class AuthenticateResponse : RestBaseResponse
{
    public string? token;

    public override string CreateValidationString(string sharedSecret) => "";
}

/// <summary>Brings the player's transfers. The backend signs all their values.</summary>
public abstract class TransfersResponse : RestBaseResponse
{
    public List<SIWATransfer> transfers = [];

    public override string CreateValidationString(string sharedSecret) => string.Join(
        '-', [$"{responseTimestamp}", .. (transfers ?? []).SelectMany(static transfer => new[] { transfer?.oldSIWAId, transfer?.newSIWAId, transfer?.status }), sharedSecret]);
}

public class GetSIWATransfersResponse : TransfersResponse;

public class CompleteSIWATransfersResponse : TransfersResponse;

/// <summary>The identifier of a player at Apple before and since the game has another publisher.</summary>
public class SIWATransfer
{
    public string? oldSIWAId;
    public string? newSIWAId;

    /// <summary>One of <see cref="AppleSignInServiceConsts.PublisherMigration.SIWATransferStatus"/>.</summary>
    public string? status;
}

public class SIWATransferEventArgs(List<SIWATransfer> transfers) : EventArgs
{
    public List<SIWATransfer> Transfers { get; } = transfers;
}

/// <summary>What a token claims, as far as it matters here.</summary>
public class JwtPayload
{
    /// <summary>When it ends, in Unix seconds.</summary>
    public long Exp { get; set; }
}
