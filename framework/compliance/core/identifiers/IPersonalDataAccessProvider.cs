namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Reads one identifier of the device.</summary>
public interface IPersonalDataAccessProvider
{
    string Key { get; }

    /// <summary>Whether <see cref="Initialize"/> must be completed before the identifier can be read.</summary>
    bool HasInitializer();

    /// <param name="completeCallback">
    /// Called once. Receives true if the initialization succeeded, otherwise false and an error message.
    /// </param>
    void Initialize(Action<bool, string?> completeCallback);

    /// <summary>Reads this provider's identifier from the device. Returns null or an empty string if there is none.</summary>
    object? Data();

    AccessAuthorizationResult IsAccessAuthorized();
}

/// <summary>States whether an identifier may be read.</summary>
/// <param name="NotAuthorizedBy">The name of the compliance implementation that denies access.</param>
public sealed record AccessAuthorizationResult(bool Authorized = false, string? NotAuthorizedBy = null);
