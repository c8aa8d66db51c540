using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The publisher's player ids.</summary>
public interface IQidService : IService;

public class QidService : PublisherSideService, IQidService;
