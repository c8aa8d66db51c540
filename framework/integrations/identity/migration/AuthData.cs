namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's ID on another network, such as a social network.</summary>
public record struct AuthData
{
    public const string Facebook = "facebook";
    public const string Apple = "siwa";

    public AuthData(string provider, string? id)
    {
        if (string.IsNullOrEmpty(provider))
        {
            throw new ArgumentNullException(nameof(provider));
        }

        Provider = provider;
        Id = id;
    }

    public string Provider { get; }

    public string? Id { get; private set; }

    public void SetId(string? value) => Id = value;
}
