using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.User;

/// <summary>Provides the player's studio ID, which is created separately for each installation.</summary>
public interface IUserService : IService
{
    /// <summary>Returns the player's studio ID, which consists of 32 lower-case hexadecimal digits.</summary>
    string GetUserId();

    /// <summary>Returns whether the game was started for the first time, which is the case if no stored player ID was found.</summary>
    bool IsFirstInstall();

    /// <summary>Deletes the backup copy from which a lost player ID can be recovered.</summary>
    void Delete();
}

public static class UserServiceConsts
{
    public const string PersistencyUserIdKey = "userService_UserId";

    /// <summary>IDs that several installations have received by mistake. They are replaced with new ones.</summary>
    public static readonly IReadOnlySet<string> KnownDuplicateUserIdMap = new HashSet<string> { "d41d8cd98f00b204e9800998ecf8427e" };

    public static class Context
    {
        public const string Name = "UserService";
    }
}

/// <summary>
/// Creates and stores the player's studio ID, with a copy from which the ID can be recovered if the stored values are lost.
/// </summary>
public class UserService : AbstractService, IUserService
{
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;
    private string? _userId;
    private bool _firstInstallFlag;

    /// <summary>Raised each time the service has started, with the current ID.</summary>
    public event EventHandler<string>? UserIdChange;

    private static CacheFile GetUserIdCacheFile() =>
        Cache.File(UserServiceConsts.PersistencyUserIdKey, CacheOptions.Permanent | CacheOptions.AtomicSave);

    /// <summary>
    /// Returns the player's ID. Before the service has started, this is a new ID, which is replaced if a stored one is found.
    /// </summary>
    public string GetUserId()
    {
        if (string.IsNullOrEmpty(_userId))
        {
            _userId = GenerateKorvaneUserId();
        }

        return _userId;
    }

    public bool IsFirstInstall() => _firstInstallFlag;

    public void Delete()
    {
        GetUserIdCacheFile().Delete();
        logger.Debug("Permanent UserId Cache deleted.");
    }

    public void Awake()
    {
    }

    public void Start()
    {
        if (_persistencyService != null)
        {
            StartWithPersistencyService(_persistencyService);
        }
    }

    public void Destroy()
    {
    }

    // The file may be damaged, and its text is sent in requests.
    private static bool IsValidId([NotNullWhen(true)] string? text) =>
        !string.IsNullOrEmpty(text) && text.All(static c => char.IsAsciiLetterOrDigit(c) || c == '-');

    private static bool IsUserIdInKnownDuplicateUserIdsMap(string? userId) =>
        !string.IsNullOrEmpty(userId) && UserServiceConsts.KnownDuplicateUserIdMap.Contains(userId);

    /// <summary>
    /// Loads the player's ID from the stored values or from the recovery file. Creates a new ID if none is found or the ID is not unique.
    /// </summary>
    private void StartWithPersistencyService(IPersistencyService persistency)
    {
        _firstInstallFlag = !persistency.HasKey(UserServiceConsts.PersistencyUserIdKey);
        string? storedId = null;
        if (!_firstInstallFlag)
        {
            storedId = persistency.GetString(UserServiceConsts.PersistencyUserIdKey, "");
            logger.Info("User found in data storage. Reading userId from database: " + storedId);
        }

        var recoveryFile = FindRecoveryFile();
        var recoveredId = recoveryFile?.ReadAllText()?.Trim();
        if (string.IsNullOrEmpty(storedId) && IsValidId(recoveredId))
        {
            storedId = recoveredId;
            _firstInstallFlag = false;
            logger.Debug("UserId recovered from cache: " + recoveredId);
        }

        if (!string.IsNullOrEmpty(storedId))
        {
            _userId = storedId;
        }

        if (string.IsNullOrEmpty(_userId) || IsUserIdInKnownDuplicateUserIdsMap(_userId))
        {
            RegenerateUserId();
        }

        if (recoveryFile != null && recoveredId != _userId)
        {
            recoveryFile.WriteAllText(_userId);
            logger.Debug("UserId cached with a dedicated file if needed for recovery later.");
        }

        persistency.SetString(UserServiceConsts.PersistencyUserIdKey, _userId, flush: true);
        UserIdChange?.Invoke(this, _userId!);
    }

    /// <summary>
    /// Returns the file with the copy of the player's ID, or null if it cannot be created, for example because the disk is full. The game
    /// can start without this file.
    /// </summary>
    private CacheFile? FindRecoveryFile()
    {
        try
        {
            return GetUserIdCacheFile();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.Error("The user ID could not be copied to the recovery file.", e);
            return null;
        }
    }

    private void RegenerateUserId()
    {
        var oldId = _userId;
        _userId = GenerateKorvaneUserId();
        logger.Info(IsUserIdInKnownDuplicateUserIdsMap(oldId)
            ? $"User id is in known duplicate user id's map, so regenerating [oldUserId:{oldId}], [newUserId: {_userId}]"
            : $"User cannot be found in data storage (firstInstall:{_firstInstallFlag}). Generated userId: {_userId}");
    }

    private string GenerateKorvaneUserId()
    {
        var id = Guid.NewGuid().ToString("D").ToMD5();
        logger.Info("Generated Id for user: " + id);
        return id;
    }
}
