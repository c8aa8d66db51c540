using Nexo;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>A link that came to the game, or one that a developer made up.</summary>
public class DeepLinkUrlWrapper(string url, bool isSimulation)
{
    public string Url => url;

    public bool IsSimulation => isSimulation;

    public override string ToString() => $"PendingDeepLinkWrapper(Url={SecretMask.Address(Url)}, IsSimulation={IsSimulation})";
}
