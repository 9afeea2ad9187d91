-- Names of files and captions of pictures come out of encrypted chats like everything else: from now on they are sealed.
update private.ai_files set name = null where name is not null;
