using Nexo;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Provides the device state that the store depends on.</summary>
public interface IApplicationHelper
{
    NetworkKind InternetReachability { get; }
}

public class ApplicationHelper : IApplicationHelper
{
    public NetworkKind InternetReachability => Reachability.Current;
}
