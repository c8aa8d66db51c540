using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The publisher's web services.</summary>
public interface IQApiService : IService;

public class QApiService : PublisherSideService, IQApiService;
