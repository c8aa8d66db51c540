namespace Nexo;

/// <summary>Reserves disk space in a file without useful content, so that data can still be saved when the disk is full.</summary>
/// <remarks>Can be called from any thread.</remarks>
internal sealed class DiskReserve(string path)
{
    private const int BlockSize = 64 << 10;
    private readonly Lock _gate = new();
    private long _reservedLength = File.Exists(path) ? new FileInfo(path).Length : 0;

    /// <summary>Reserves the given number of bytes, or as many as the disk has free.</summary>
    public void Reserve(long length)
    {
        lock (_gate)
        {
            if (_reservedLength < length)
            {
                Grow(length);
            }
        }
    }

    /// <summary>
    /// Releases enough of the reserved disk space to write the given number of bytes. Does nothing and returns false if fewer than
    /// <paramref name="minRemaining"/> bytes would remain reserved.
    /// </summary>
    public bool Release(long byteCount, long minRemaining)
    {
        lock (_gate)
        {
            var newLength = _reservedLength - byteCount - BlockSize;
            return newLength >= minRemaining && TryShrink(newLength);
        }
    }

    /// <summary>Releases all reserved disk space.</summary>
    public void Release()
    {
        lock (_gate)
        {
            TryShrink(0);
        }
    }

    private void Grow(long length)
    {
        try
        {
            using var file = File.Exists(path) ? PrivateFile.Open(path) : PrivateFile.Create(path);

            // Random bytes are used because a disk with compression would not reserve space for zeros.
            var block = new byte[BlockSize];
            Random.Shared.NextBytes(block);
            while (_reservedLength < length)
            {
                RandomAccess.Write(file.SafeFileHandle, block, _reservedLength);
                _reservedLength += BlockSize;
            }
        }
        catch (Exception e) when (PreferencesFile.IsDiskError(e))
        {
            // Keeps what could be reserved, except for a little space that other files need.
            TryShrink(Math.Max(0, _reservedLength - BlockSize));
        }
    }

    private bool TryShrink(long length)
    {
        try
        {
            using var file = PrivateFile.Open(path);
            _reservedLength = length;
            RandomAccess.SetLength(file.SafeFileHandle, length);
            return true;
        }
        catch (Exception e) when (PreferencesFile.IsDiskError(e))
        {
            // The length of the file is unknown, so the next call of Reserve writes the whole file again.
            _reservedLength = 0;
            return false;
        }
    }
}
