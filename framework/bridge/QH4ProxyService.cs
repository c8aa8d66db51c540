using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Tokens for the studio's proxy of the publisher's services.</summary>
public interface IQH4ProxyService : IService;

public class QH4ProxyService : PublisherSideService, IQH4ProxyService;
