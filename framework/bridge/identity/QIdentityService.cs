/*
 * Provides the concrete class for IQIdentityService, with all behaviour inherited from
 * PublisherSideService.
 */
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The publisher's identities.</summary>
public interface IQIdentityService : IService;

public class QIdentityService : PublisherSideService, IQIdentityService;
